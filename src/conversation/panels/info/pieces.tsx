/*
 * Supplies the parts that the info pages are put together from: a header with a way back and a
 * count, a note for an empty page, a card and its scrolling list. Colour travels by CSS: `tinted`
 * sets two custom properties on an element, and the chips and badges inside inherit them.
 */
import { type ReactElement, type ReactNode, useRef } from "react";
import { Virtualizer } from "virtua";
import { Icon } from "@/design/icons/Icon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { usePressedRows } from "@/design/usePressedRows";
import { useFocusedRow } from "@/message/search/arrowKeys";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./pieces.module.css";

/**
 * Each name stands for two theme colours: "accent" reads `--color-accent` and
 * `--color-accentSoft`, so a new one needs both.
 */
export type Tint = "accent" | "tintFavorite" | "tintPin" | "tintMedia" | "tintInfo";

/** Gives the chips and badges inside an element their colour and its soft variant. */
export const tinted = (tint: Tint) => ({
  "--tint": `var(--color-${tint})`,
  "--tint-soft": `var(--color-${tint}Soft)`,
});

/**
 * The corner grows with the side: 32 gives a radius of 10.24, 28 gives 8.96. Screen readers skip
 * the chip, so its meaning has to be in a label nearby.
 */
export function IconChip({ side = 32, children }: { side?: number; children: ReactNode }) {
  return (
    <span
      aria-hidden
      className={styles.chip}
      style={{ width: side, height: side, borderRadius: side * 0.32 }}
    >
      {children}
    </span>
  );
}

export function CountBadge({ value }: { value: number }) {
  return (
    <span aria-hidden className={styles.badge}>
      {value}
    </span>
  );
}

interface PageHeaderProps {
  backTestID: string;
  onBack(): void;
  title: string;
  count: number;
  icon: ReactNode;
}

/**
 * The badge is hidden from screen readers, so the heading's label speaks the count along with the
 * title, such as "Links · 4".
 */
export function PageHeader({ backTestID, onBack, title, count, icon }: PageHeaderProps) {
  const { strings } = useAppLanguage();
  return (
    <div className={styles.header}>
      <Pressable
        label={strings.panelBack}
        hitSlop={8}
        className={styles.back}
        onPress={onBack}
        testID={backTestID}
      >
        <Icon name="back" size={24} />
      </Pressable>
      <IconChip side={28}>{icon}</IconChip>
      <Text
        as="h3"
        variant="headline"
        lines={1}
        cap={2}
        aria-label={`${title} · ${count}`}
        className={styles.title}
      >
        {title}
      </Text>
      <CountBadge value={count} />
    </div>
  );
}

/**
 * The status role makes it a polite live region.
 */
export function EmptyNote({ children }: { children: string }) {
  return (
    <Text
      role="status"
      variant="callout"
      color="textSecondary"
      align="center"
      cap={1.8}
      className={styles.empty}
    >
      {children}
    </Text>
  );
}

/** The card that fills the rest of a page. */
export function InfoCard({ testID, children }: { testID: string; children: ReactNode }) {
  return (
    <div className={styles.card} data-testid={testID}>
      {children}
    </div>
  );
}

/** A card's scrolling rows, of which only those near the view are mounted, and the one that has the focus. */
export function CardList<Row>({ rows, children }: { rows: Row[]; children(row: Row): ReactElement }) {
  const list = useRef<HTMLDivElement>(null);
  // The two belong together: `rowProps` goes on each row's wrapper, and `keepMounted` tells the
  // virtualizer which rows to hold on to. Without them, scrolling the focused row away would
  // unmount it and lose the focus.
  const { keepMounted, rowProps } = useFocusedRow();
  return (
    <div ref={list} className={styles.list}>
      <Virtualizer data={usePressedRows(list, rows)} keepMounted={keepMounted}>
        {(row, index) => {
          // A key that `children` puts on its element moves up to the wrapper, so the row keeps
          // its state when it changes place. Without one the index serves.
          const drawn = children(row);
          return (
            <div key={drawn.key ?? index} {...rowProps(index)}>
              {drawn}
            </div>
          );
        }}
      </Virtualizer>
    </div>
  );
}
