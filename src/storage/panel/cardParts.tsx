/*
 * The building blocks that the storage cards share. StorageCard is the outer shell, and
 * LoadingCard fills that same shell with placeholders while a measurement is pending. CardHeader
 * and LoadingCard both use CardTitle, so a title looks the same before and after loading. None of
 * these parts holds state of its own apart from what useInfoHint keeps for the note.
 */
import type { ReactNode } from "react";
import { MorphGlassPill, type MorphGlassPillProps } from "@/design/controls/MorphGlassPill";
import { classes, css } from "@/design/css";
import { type ControlIconName, NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import type { ColorRole } from "@/design/theme/colorRoles";
import { useInfoHint } from "@/surfaces/hints/useInfoHint";
import styles from "./cards.module.css";

/** A card of the storage panel: a column with a gap between its children. */
export function StorageCard({ className, ...props }: MorphGlassPillProps) {
  // className is taken out of the props and merged, so a caller adds to the card's style instead
  // of replacing it.
  return <MorphGlassPill card {...props} className={classes(styles.card, className)} />;
}

export function CardTile({
  icon,
  color,
  ground,
}: {
  icon: ControlIconName;
  color: ColorRole;
  ground: ColorRole;
}) {
  // Turns colour roles into the theme's CSS variables: "textSecondary" becomes
  // var(--color-textSecondary).
  const look = css({ color: `var(--color-${color})`, backgroundColor: `var(--color-${ground})` });
  return (
    <span className={styles.tile} style={look}>
      <NativeControlIcon name={icon} />
    </span>
  );
}

export function CardTitle({ children }: { children: string }) {
  return (
    <Text as="h2" variant="calloutStrong" cap={1.6} className={styles.title}>
      {children}
    </Text>
  );
}

/** A title with an info button, and under them the note while it is open. */
export function CardHeader({ title, note, baseId }: { title: string; note: string; baseId: string }) {
  // The hook returns the button and the note apart, because the button belongs in the title row
  // and the note below it.
  const hint = useInfoHint(note, baseId);
  return (
    <>
      <div className={styles.row}>
        <CardTitle>{title}</CardTitle>
        {hint.button}
      </div>
      {hint.note}
    </>
  );
}

interface LoadingCardProps {
  title: string;
  minHeight: number;
  testID: string;
  children: ReactNode;
}

/**
 * The title is real while the content is not, so a screen reader can name the card and hear that
 * it is busy. minHeight reserves room to lessen the jump when the content arrives.
 */
export function LoadingCard({ title, minHeight, testID, children }: LoadingCardProps) {
  return (
    <StorageCard role="group" aria-label={title} aria-busy style={{ minHeight }} testID={testID}>
      <div className={styles.row}>
        <CardTitle>{title}</CardTitle>
      </div>
      {children}
    </StorageCard>
  );
}

interface CardToggleProps {
  text: string;
  open: boolean;
  /**
   * Receives the state wanted next, not the present one. The toggle doesn't remember it, so the
   * parent must pass it back as `open`.
   */
  onChange(open: boolean): void;
  testID: string;
}

export function CardToggle({ text, open, onChange, testID }: CardToggleProps) {
  return (
    <Pressable aria-expanded={open} className={styles.toggle} testID={testID} onPress={() => onChange(!open)}>
      <Text variant="callout" cap={1.6}>
        {text}
      </Text>
      <NativeControlIcon name="latest" size={16} />
    </Pressable>
  );
}

/** A track filled by a share from 0 to 1, never so little that it can't be seen. */
export function ShareBar({
  share,
  thin = false,
  testID,
}: {
  /**
   * Rounded to whole percent with a floor of 3: 0.25 gives 25%, while 0.004 and 0 both give 3%.
   * There is no upper limit here, so callers must keep it at 1 or below.
   */
  share: number;
  thin?: boolean;
  testID?: string;
}) {
  return (
    <span aria-hidden className={classes(styles.track, thin && styles.thin)} data-testid={testID}>
      <span className={styles.share} style={{ width: `${Math.max(3, Math.round(share * 100))}%` }} />
    </span>
  );
}
