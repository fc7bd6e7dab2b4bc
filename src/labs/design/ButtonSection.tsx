/*
 * Lays out the button controls in their variants and reports the last press. The press handlers
 * write a label into the one `last` state, and the caption of the final row reads it back, so a
 * press anywhere in the section can be checked there. Disabled samples carry handlers too, which
 * makes a press that wrongly gets through visible in that caption.
 */
import { useState } from "react";
import { Fab } from "@/design/controls/Fab";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Pressable } from "@/design/Pressable";
import styles from "./Gallery.module.css";
import { Row, Section } from "./Section";

/**
 * Each appearance becomes a row of the same six buttons, so a value added here adds a whole row.
 */
const APPEARANCES = ["glass", "filled", "plain", "inverted"] as const;
const FEEDBACKS = ["opacity", "morph", "fill"] as const;

export function ButtonSection() {
  const [last, setLast] = useState("nothing yet");
  // Builds the label and the handler from one string, so the caption shows exactly the label of
  // the pressed button.
  const named = (label: string) => ({ label, onPress: () => setLast(label) });
  const create = { accessibilityLabel: "Create", onPress: () => setLast("Create") };
  return (
    <Section title="Buttons">
      {APPEARANCES.map((appearance) => (
        <Row key={appearance} caption={`${appearance}: regular, composer, danger, disabled, titled`}>
          <NativeGlassButton appearance={appearance} symbol="back" {...named("Back")} />
          <NativeGlassButton appearance={appearance} symbol="send" size="composer" {...named("Send")} />
          <NativeGlassButton appearance={appearance} symbol="delete" tone="danger" {...named("Delete")} />
          <NativeGlassButton appearance={appearance} symbol="save" disabled {...named("Save")} />
          <NativeGlassButton appearance={appearance} title="Done" {...named("Done")} />
          <NativeGlassButton
            appearance={appearance}
            title="Erase"
            tone="danger"
            compact
            {...named("Erase")}
          />
        </Row>
      ))}
      <Row caption="Floating create button">
        <Fab {...create} size="composer" />
        <Fab {...create} label="Create" />
        <Fab {...create} label="Apply" icon="check" disabled />
      </Row>
      <Row caption={`Pressed looks; last pressed: ${last}`}>
        {FEEDBACKS.map((feedback) => (
          <Pressable
            key={feedback}
            feedback={feedback}
            className={styles.choice}
            onPress={() => setLast(feedback)}
            onLongPress={() => setLast(`${feedback}, long`)}
          >
            {feedback}
          </Pressable>
        ))}
      </Row>
    </Section>
  );
}
