import { useRef } from "react";
import { SelectionPill } from "@/conversation/operations/selection/SelectionPill";
import { floatingBottom } from "@/design/floatingBottom";
import { spacing } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import { measureInFrame } from "@/platform/measure";
import { safeAreaInsets } from "@/platform/window";
import { countText } from "@/strings/counts";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { useCallout } from "@/surfaces/callouts/useCallout";
import styles from "./ConversationSelectionBar.module.css";
import type { HomeOperations } from "./homeOperations";
import { askToDuplicate } from "./questions";

interface ConversationSelectionBarProps {
  /** The selected conversations, in list order. */
  ids: readonly string[];
  operations: HomeOperations;
  /** The home is copying already. */
  busy: boolean;
  onDeselect: (ids: readonly string[]) => void;
  onEnd: () => void;
}

/** Duplicates or deletes the selected conversations. After a failure those stay selected that it concerns. */
export function ConversationSelectionBar({
  ids,
  operations,
  busy,
  onDeselect,
  onEnd,
}: ConversationSelectionBarProps) {
  const { strings } = useAppLanguage();
  const callout = useCallout();
  const bar = useRef<HTMLDivElement>(null);
  const bottom = useStore(safeAreaInsets, (insets) => floatingBottom(insets.bottom, spacing.sm));
  const count = ids.length;
  /** Whether somebody wants more of the selection than its copies. */
  const stillNeeded = useRef(false);

  /** Copies and a deletion that waits for them may take long. A selection that has begun since has its own bar. */
  const leave = (done: readonly string[]) => {
    if (bar.current) onDeselect(done);
  };
  const copy = () => {
    stillNeeded.current = false;
    return operations.duplicateMany(ids, (copied) => stillNeeded.current || leave(copied));
  };
  const duplicate = () =>
    askToDuplicate(strings, count, copy, { callout, anchor: measureInFrame(bar.current) });

  return (
    <div ref={bar} className={styles.bar} style={{ bottom }} data-testid="conversation-selection-bar">
      <SelectionPill
        status={countText(strings, "conversationsSelected", count)}
        cancel={{ label: strings.cancelSelection, onPress: onEnd }}
        secondaries={[
          {
            label: `${strings.duplicate} ${count}`,
            icon: "duplicate",
            disabled: count === 0 || busy,
            onPress: duplicate,
          },
        ]}
        action={{
          label: `${strings.delete} ${count}`,
          hint: strings.deleteConversationsHint,
          icon: "delete",
          danger: true,
          disabled: count === 0,
          confirm: {
            question: countText(strings, "deleteConversations", count),
            label: strings.delete,
            back: strings.cancel,
            onAsk: () => {
              stillNeeded.current = true;
            },
          },
          onPress: () => operations.deleteMany(ids, () => leave(ids)),
        }}
      />
    </div>
  );
}
