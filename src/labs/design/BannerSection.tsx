/*
 * Shows sample banners one at a time. A trigger puts its content into `shown`, which renders a
 * single `UndoFeedback` on the stage; undoing replaces that banner with a "Move undone" one, and
 * dismissal empties the stage.
 */
import { useState } from "react";
import type { BannerContent } from "@/design/banner/BannerCard";
import { UndoFeedback } from "@/design/banner/UndoFeedback";
import { Row, Section } from "./Section";
import styles from "./samples.module.css";
import { Trigger } from "./Trigger";

const BANNERS: Record<string, BannerContent> = {
  Result: { text: "Copied", icon: "check" },
  Undoable: {
    text: "Three messages were moved to “Walks along the coast in the last days of October”",
    undo: { label: "Undo the move", hint: "Puts the messages back" },
  },
  Busy: { text: "Copying the file", busyLabel: "Copying" },
};

export function BannerSection() {
  const [shown, setShown] = useState<{ key: number; content: BannerContent } | null>(null);
  // The key grows with each banner that replaces another, so React mounts a fresh one even for the
  // same content: pressing Result twice gives keys 1 and 2. After a dismissal `shown` is null and
  // counting restarts at 1.
  const show = (content: BannerContent) => setShown({ key: (shown?.key ?? 0) + 1, content });
  return (
    <Section title="Banner">
      <Row caption="Swipe it up to dismiss, down to expand">
        {Object.entries(BANNERS).map(([name, content]) => (
          <Trigger key={name} onPress={() => show(content)}>
            {name}
          </Trigger>
        ))}
      </Row>
      <div className={styles.bannerStage}>
        {shown && (
          <UndoFeedback
            key={shown.key}
            {...shown.content}
            lifetimeMs={6000}
            onUndo={() => show({ text: "Move undone", icon: "check" })}
            onDismiss={() => setShown(null)}
          />
        )}
      </div>
    </Section>
  );
}
