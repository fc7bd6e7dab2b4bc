/*
 * Draws two radio groups whose cards are pictures: the themes as miniature conversations, and the
 * control styles as a small pill. Both groups take the stored preference and its setter from a
 * hook, build their cards through pictureCard and leave keys, focus and presses to RadioCards. No
 * choice is kept in this module: a press goes straight to the setter, and the value that the hook
 * then gives back decides which card is marked.
 */
import type { ReactNode } from "react";
import { classes, css } from "@/design/css";
import { Icon } from "@/design/icons/Icon";
import { Text } from "@/design/Text";
import { darkTheme, lightTheme, type Theme } from "@/design/theme/theme";
import { useControlStylePreference, useThemePreference } from "@/design/theme/useTheme";
import type { ControlStyle, ThemePreference } from "@/strings/preferences";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./PictureCards.module.css";
import { type RadioCard, RadioCards } from "./RadioCards";

/** A miniature conversation in the colours of a theme. */
function ThemeMock({ mock: { colors }, half = false }: { mock: Theme; half?: boolean }) {
  return (
    <span className={styles.mock} style={css({ backgroundColor: colors.background })}>
      <span
        className={styles.titleBar}
        style={{ width: half ? "70%" : "45%", backgroundColor: colors.textPrimary }}
      />
      <span style={{ width: "70%", backgroundColor: colors.bubbleSecondary }} />
      <span style={{ width: "62%", backgroundColor: colors.bubblePrimary, alignSelf: "flex-end" }} />
      <span style={{ width: "50%", backgroundColor: colors.bubbleSecondary }} />
      <span className={styles.bottomBar} style={{ backgroundColor: colors.surfaceElevated }} />
    </span>
  );
}

/**
 * The title is both the visible text and the spoken label, so the picture needs no description of
 * its own. The check mark and the strong text follow `selected`, while RadioCards works out
 * aria-checked from its own value; callers must therefore derive both from the same preference, or
 * the eye and the screen reader would be told different things.
 */
function pictureCard<Value>(
  value: Value,
  title: string,
  selected: boolean,
  picture: ReactNode,
): RadioCard<Value> {
  const content = (
    <>
      {picture}
      <span className={styles.title}>
        {selected && <Icon name="check" size={14} />}
        <Text variant={selected ? "footnoteStrong" : "footnote"} cap={1.5}>
          {title}
        </Text>
      </span>
    </>
  );
  return { value, label: title, content };
}

export function ThemeCards() {
  const { strings } = useAppLanguage();
  const { preference, setPreference } = useThemePreference();
  // The preference's value doubles as the key of its title in the string table. Two themes share
  // one picture as halves: for "system" the list has 2 entries, so `half` is true and the title
  // bar takes 70% of its mock instead of 45%. The mode is the React key, so a list can't hold two
  // themes of one mode.
  const card = (value: ThemePreference, themes: Theme[]) =>
    pictureCard(
      value,
      strings[value],
      value === preference,
      <span className={classes(styles.picture, styles.square)}>
        {themes.map((theme) => (
          <ThemeMock key={theme.mode} mock={theme} half={themes.length > 1} />
        ))}
      </span>,
    );
  return (
    <RadioCards
      label={strings.settingsTheme}
      cards={[
        card("system", [lightTheme, darkTheme]),
        card("light", [lightTheme]),
        card("dark", [darkTheme]),
      ]}
      value={preference}
      onChange={setPreference}
      className={styles.cards}
      cardClassName={styles.card}
      testID="theme-options"
      cardTestID="theme-option"
    />
  );
}

export function ControlStyleCards() {
  const { strings } = useAppLanguage();
  const { controlStyle, setControlStyle } = useControlStylePreference();
  // Both cards draw the same pill of three empty spans, and the class for "tinted" is the one
  // thing that tells the pictures apart.
  const card = (value: ControlStyle, title: string) =>
    pictureCard(
      value,
      title,
      value === controlStyle,
      <span className={classes(styles.picture, styles.strip)}>
        <span className={classes(styles.pill, value === "tinted" && styles.tinted)}>
          <span />
          <span />
          <span />
        </span>
      </span>,
    );
  return (
    <RadioCards
      label={strings.settingsControls}
      cards={[card("glass", strings.controlsGlass), card("tinted", strings.controlsTinted)]}
      value={controlStyle}
      onChange={setControlStyle}
      className={styles.cards}
      cardClassName={styles.card}
      testID="control-style-options"
      cardTestID="control-style"
    />
  );
}
