import { Virtualizer } from "virtua";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { size } from "@/design/theme/tokens";
import { useFocusedRow } from "@/message/search/arrowKeys";
import type { HeadingMatch } from "@/repositories/client";
import styles from "./MentionList.module.css";
import { suggestionKey } from "./useMentionSuggestions";

interface MentionListProps {
  rows: readonly HeadingMatch[];
  onChoose(row: HeadingMatch): void;
}

export function MentionList({ rows, onChoose }: MentionListProps) {
  const { keepMounted, rowProps } = useFocusedRow();
  return (
    <div className={styles.list}>
      <Virtualizer data={rows} itemSize={size.touchMin} keepMounted={keepMounted}>
        {(row, index) => (
          <Pressable
            key={suggestionKey(row)}
            feedback="none"
            className={styles.row}
            {...rowProps(index)}
            onPress={() => onChoose(row)}
          >
            <Text lines={1}>@{row.label}</Text>
          </Pressable>
        )}
      </Virtualizer>
    </div>
  );
}
