/*
 * Shows heading suggestions as a virtualized list of one-line rows and hands the pressed one to
 * `onChoose`. The focus hook supplies both the row props and the rows to keep mounted while
 * scrolled out of view, so the two must stay wired together.
 */
import { useLayoutEffect, useRef } from "react";
import { Virtualizer } from "virtua";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { size } from "@/design/theme/tokens";
import { useFocusedRow } from "@/message/search/arrowKeys";
import type { HeadingMatch } from "@/repositories/client";
import styles from "./MentionList.module.css";
import { suggestionKey } from "./useMentionSuggestions";

interface MentionListProps {
  /**
   * Not displayed here; only a change of it matters, as that resets the scroll.
   */
  query: string | null;
  rows: readonly HeadingMatch[];
  onChoose(row: HeadingMatch): void;
}

export function MentionList({ query, rows, onChoose }: MentionListProps) {
  const list = useRef<HTMLDivElement>(null);
  const { keepMounted, rowProps } = useFocusedRow();
  // A layout effect runs before the paint, so new results don't flash at the old scroll offset.
  useLayoutEffect(() => void list.current?.scrollTo(0, 0), [query]);
  return (
    <div ref={list} className={styles.list}>
      <Virtualizer data={rows} itemSize={size.touchMin} keepMounted={keepMounted}>
        {(row, index) => (
          <Pressable
            key={suggestionKey(row)}
            feedback="none"
            className={styles.row}
            {...rowProps(index)}
            onPress={() => onChoose(row)}
          >
            <Text lines={1}>{`@${row.label}`}</Text>
          </Pressable>
        )}
      </Virtualizer>
    </div>
  );
}
