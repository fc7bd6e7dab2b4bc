import { type ReactNode, useDeferredValue, useLayoutEffect, useRef } from "react";
import { Text } from "@/design/Text";
import { observeSize } from "@/platform/measure";
import type { MessageCellProps } from "../cell/cellProps";
import { MessageCell } from "../cell/MessageCell";
import { useSeparatorLabel } from "../timeline/useSeparatorLabel";
import { useFocusAnchor } from "./contexts";
import styles from "./focusRows.module.css";

/** A row of a focus view; a list that waits for a highlight opens at the one that is `highlighted`. */
export function FocusAnchorRow({ highlighted, children }: { highlighted: boolean; children: ReactNode }) {
  const { anchorTo } = useFocusAnchor();
  const row = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const element = row.current;
    if (highlighted && element) return observeSize(element, () => anchorTo(element));
  }, [highlighted, anchorTo]);
  return <div ref={row}>{children}</div>;
}

/**
 * A message whose prefix says its place among all. A new one changes that of every other, and each cell is drawn anew
 * for it: in a long list only after the new message has shown.
 */
export function CountedCell({ accessibilityPrefix, ...cell }: MessageCellProps) {
  return <MessageCell {...cell} accessibilityPrefix={useDeferredValue(accessibilityPrefix)} />;
}

/** The message that a focus view is about. Once it has scrolled away, the header previews it. */
export function FocusLead({ children }: { children: ReactNode }) {
  const { reportLead } = useFocusAnchor();
  return (
    <div ref={reportLead} data-testid="focus-lead">
      {children}
    </div>
  );
}

/** The date or time above a message, where it differs enough from that of the one before. */
export function FocusDateSeparator({ current, previous }: { current: number; previous?: number | null }) {
  const label = useSeparatorLabel(current, previous ?? null);
  if (label === null) return null;
  return (
    <Text
      as="h3"
      variant="footnote"
      color="textSecondary"
      align="center"
      className={styles.note}
      testID="focus-date-separator"
    >
      <span className="backed">{label}</span>
    </Text>
  );
}
