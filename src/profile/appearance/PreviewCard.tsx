/*
 * Renders sample texts in a font and size that are still being chosen, while the rest of the
 * screen keeps the applied ones. The pending choice comes in as props and the applied size from
 * the preference; `look` joins them into an inline style for each text.
 */
import type { FontWeight } from "@/design/fonts/appFonts";
import { Text } from "@/design/Text";
import { useTextSizePreference, useTheme } from "@/design/theme/useTheme";
import type { AppFont, TextSize } from "@/strings/preferences";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./AppearanceSettings.module.css";
import { previewFont, previewSize } from "./previewStyles";

interface PreviewCardProps {
  font: AppFont;
  textSize: TextSize;
  fontsLoaded: boolean;
}

/** Shows a font and a text size before they are applied. */
export function PreviewCard({ font, textSize, fontsLoaded }: PreviewCardProps) {
  const { strings } = useAppLanguage();
  const { type } = useTheme();
  const applied = useTextSizePreference().textSize;
  // The theme's type already carries the applied size, so that size is passed along to be divided
  // out; when both sizes are equal the factor is 1. The font is spread last and wins wherever both
  // fragments set the same property.
  const look = (variant: "title" | "body", weight: FontWeight) => ({
    ...previewSize(type[variant], applied, textSize),
    ...previewFont(font, weight, fontsLoaded),
  });
  return (
    <section className={styles.preview} aria-label={strings.previewTitle} data-testid="font-preview">
      <Text style={look("title", "600")}>{strings.previewHeading}</Text>
      <Text color="textSecondary" style={look("body", "400")}>
        {strings.previewBody}
      </Text>
      <Text className={styles.bubble} style={look("body", "400")}>
        {strings.previewBubble}
      </Text>
    </section>
  );
}
