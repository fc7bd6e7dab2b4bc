/*
 * Small building blocks for the pictures of the introduction: labels, cards, chips, menu and
 * folder rows, a progress track and an arrow. They hold no state and handle no input, so a picture
 * is fully decided by its props. The larger ones are put together from the smaller ones, so a
 * change to `Chip` or `DemoLabel` also shows in the rows that use them.
 */
import type { ReactNode } from "react";
import { classes } from "@/design/css";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Text } from "@/design/Text";
import styles from "./cardMocks.module.css";

export function DemoLabel({ text }: { text: string }) {
  return (
    <Text variant="caption" color="textSecondary">
      {text}
    </Text>
  );
}

export function Row({ children }: { children: ReactNode }) {
  return <div className={styles.row}>{children}</div>;
}

/**
 * React writes a numeric `gap` as pixels. It is an inline style, so it wins over a gap in the
 * card's class.
 */
export function Card({ gap = 8, children }: { gap?: number; children: ReactNode }) {
  return (
    <div className={styles.card} style={{ gap }}>
      {children}
    </div>
  );
}

export function Chip({ label, strong = false }: { label: string; strong?: boolean }) {
  return (
    <Text variant="footnoteStrong" className={classes(styles.chip, strong && styles.strong)}>
      {label}
    </Text>
  );
}

/** A wrapping row of chips, of which the first may be the chosen one. */
export function Chips({ labels, firstChosen = false }: { labels: string[]; firstChosen?: boolean }) {
  // The label is also the key, so the labels of one row must differ from each other.
  return (
    <div className={styles.chips}>
      {labels.map((label, place) => (
        <Chip key={label} label={label} strong={firstChosen && place === 0} />
      ))}
    </div>
  );
}

export function TitledHint({ title, hint }: { title: string; hint: string }) {
  return (
    <div className={styles.titled}>
      <Text variant="calloutStrong">{title}</Text>
      <DemoLabel text={hint} />
    </div>
  );
}

export function MenuRow({ glyph, title, hint }: { glyph: ReactNode; title: string; hint: string }) {
  return (
    <div className={styles.menuRow}>
      <span className={styles.glyph}>{glyph}</span>
      <TitledHint title={title} hint={hint} />
    </div>
  );
}

export function FolderRow({
  name,
  highlighted = false,
  badge,
}: {
  name: string;
  highlighted?: boolean;
  badge?: string;
}) {
  // The highlight changes both the row's class and the weight of its name. An absent or empty
  // badge draws no chip.
  return (
    <div className={classes(styles.folderRow, highlighted && styles.highlighted)}>
      <span className={styles.folder} />
      <Text variant={highlighted ? "calloutStrong" : "callout"} className={styles.titled}>
        {name}
      </Text>
      {badge && <Chip label={badge} />}
    </div>
  );
}

/**
 * Takes a share from 0 to 1 and rounds it to a whole percentage: 0.256 gives a width of 26%.
 */
export function Track({ fraction }: { fraction: number }) {
  return (
    <div className={styles.track}>
      <div style={{ width: `${Math.round(fraction * 100)}%` }} />
    </div>
  );
}

/**
 * Both directions use the same icon; `down` only adds a class.
 */
export function Arrow({ down = false }: { down?: boolean }) {
  return (
    <span className={classes(styles.arrow, down && styles.down)}>
      <NativeControlIcon name="continue" size={20} />
    </span>
  );
}
