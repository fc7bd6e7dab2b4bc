/*
 * Shows each appearance setting as a row of buttons with the current value pressed. The section
 * keeps no state: values and setters come from the preference hooks, so a press goes straight to
 * the setting and the row follows when the hook reports the new value.
 */
import { APP_FONTS, appFontLabel } from "@/design/fonts/appFonts";
import { Pressable } from "@/design/Pressable";
import {
  useControlStylePreference,
  useFontPreference,
  useTextSizePreference,
  useThemePreference,
} from "@/design/theme/useTheme";
import { LANGUAGE_IDS } from "@/strings/preferences";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./Gallery.module.css";
import { Row, Section } from "./Section";

interface ChoiceProps<Value> {
  caption: string;
  values: readonly Value[];
  chosen: Value;
  /**
   * NoInfer keeps the setter out of type inference, so Value is settled by the values and the
   * chosen one, and the setter is merely checked against it.
   */
  onChoose: (value: NoInfer<Value>) => void;
  nameOf?: (value: Value) => string;
}

/**
 * Values are strings because each one is its button's key and, where nameOf is absent, its label
 * too. They must therefore differ within a row.
 */
function Choice<Value extends string>({ caption, values, chosen, onChoose, nameOf }: ChoiceProps<Value>) {
  return (
    <Row caption={caption}>
      {values.map((value) => (
        <Pressable
          key={value}
          className={styles.choice}
          aria-pressed={value === chosen}
          onPress={() => onChoose(value)}
        >
          {nameOf?.(value) ?? value}
        </Pressable>
      ))}
    </Row>
  );
}

export function AppearanceSection() {
  const { preference, setPreference } = useThemePreference();
  const { controlStyle, setControlStyle } = useControlStylePreference();
  const { textSize, setTextSize } = useTextSizePreference();
  // The id "system" is shown as it stands; only other ids are looked up by appFontLabel.
  const { font, setFont } = useFontPreference();
  const language = useAppLanguage();
  return (
    <Section title="Appearance">
      <Choice
        caption="Theme"
        values={["system", "light", "dark"]}
        chosen={preference}
        onChoose={setPreference}
      />
      <Choice
        caption="Controls"
        values={["glass", "tinted"]}
        chosen={controlStyle}
        onChoose={setControlStyle}
      />
      <Choice
        caption="Text size"
        values={["small", "medium", "large"]}
        chosen={textSize}
        onChoose={setTextSize}
      />
      <Choice
        caption="Font"
        values={APP_FONTS}
        chosen={font}
        onChoose={setFont}
        nameOf={(id) => (id === "system" ? id : appFontLabel(id))}
      />
      <Choice
        caption="Language"
        values={["system", ...LANGUAGE_IDS]}
        chosen={language.preference}
        onChoose={language.setPreference}
      />
    </Section>
  );
}
