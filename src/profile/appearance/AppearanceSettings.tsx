/*
 * Lays out the appearance choices and connects them to one pending set from
 * `usePendingAppearance`. Language, font and size go through `choose` into that set, which feeds
 * the preview and the marked cards, while `applied` decides which card says "In use". The theme
 * and control style cards take no props and stay outside it. Applying is offered either by the
 * button here or by an owner that receives the action, not by both.
 */
import { useEffect } from "react";
import { classes, css } from "@/design/css";
import { useFonts } from "@/design/fonts/useFonts";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./AppearanceSettings.module.css";
import { CardList } from "./CardList";
import { ALL_FONT_ASSETS, fontChoices, languageChoices } from "./choices";
import { ControlStyleCards, ThemeCards } from "./PictureCards";
import { PreviewCard } from "./PreviewCard";
import { SizeSlider } from "./SizeSlider";
import { usePendingAppearance } from "./usePendingAppearance";

export interface SettingsAction {
  /**
   * Whether something is waiting to be applied; an owner can use it to enable its button.
   */
  dirty: boolean;
  /** One function for the panel's life; it applies what is pending when it is called. */
  apply(): void;
}

interface AppearanceSettingsProps {
  /** The panel stands under its owner's header, with less room above it. */
  embedded?: boolean;
  /** The owner draws the Apply button; null when the panel goes away. */
  onActionChange?(action: SettingsAction | null): void;
  /**
   * Pixels, handed to the stylesheet as `--top`.
   */
  topContentInset?: number;
}

function Header({ text }: { text: string }) {
  return (
    <Text as="h2" variant="footnoteStrong" color="textSecondary" className={styles.header}>
      {text}
    </Text>
  );
}

/** Theme and control style take effect at once; language, font and text size when they are applied. */
export function AppearanceSettings({
  embedded = false,
  onActionChange,
  topContentInset = 0,
}: AppearanceSettingsProps) {
  const { strings } = useAppLanguage();
  const { applied, pending, dirty, choose, apply } = usePendingAppearance();
  // The preview and the font cards are both told whether the fonts have loaded, so the panel can
  // be drawn before they have.
  const [fontsLoaded] = useFonts(ALL_FONT_ASSETS);

  // Lets an owner pass a new inline function on each render without setting off the effects below,
  // which depend on `report`.
  const report = useLatestCallback((action: SettingsAction | null) => onActionChange?.(action));
  // Reports once on mount and again when `dirty` changes, so choosing a second option while one is
  // pending sends nothing new.
  useEffect(() => report({ dirty, apply }), [report, dirty, apply]);
  // Kept apart from the effect above. As its cleanup, the null would also be sent at each change
  // of `dirty`, and the owner would see false, null, true instead of false, true.
  useEffect(() => () => report(null), [report]);

  // The mere presence of `onActionChange` removes the button at the end, so an owner that passes
  // it has to offer a way to apply; `embedded` affects only the styling.
  return (
    <div
      className={classes(styles.panel, embedded && styles.embedded)}
      style={css({ "--top": `${topContentInset}px` })}
    >
      <Header text={strings.settingsTheme} />
      <ThemeCards />
      <Header text={strings.settingsControls} />
      <ControlStyleCards />
      <Header text={strings.settingsLanguage} />
      <CardList
        kind="language"
        label={strings.settingsLanguage}
        choices={languageChoices(strings)}
        applied={applied.language}
        pending={pending.language}
        onChoose={(language) => choose({ language })}
      />
      <Header text={strings.settingsFont} />
      <PreviewCard font={pending.font} textSize={pending.textSize} fontsLoaded={fontsLoaded} />
      <CardList
        kind="font"
        label={strings.settingsFont}
        choices={fontChoices(strings, fontsLoaded)}
        applied={applied.font}
        pending={pending.font}
        onChoose={(font) => choose({ font })}
      />
      <Header text={strings.settingsTextSize} />
      <SizeSlider
        value={pending.textSize}
        onChange={(textSize) => choose({ textSize })}
        labels={{
          small: strings.textSizeSmall,
          medium: strings.textSizeMedium,
          large: strings.textSizeLarge,
        }}
        hint={strings.textSizeHint}
      />
      {!onActionChange && (
        <Pressable
          label={strings.applyChanges}
          disabled={!dirty}
          onPress={apply}
          className={styles.apply}
          testID="settings-apply"
        >
          {strings.applyChanges}
        </Pressable>
      )}
    </div>
  );
}
