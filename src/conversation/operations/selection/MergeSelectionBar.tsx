/*
 * Turns the mode and the number of selected messages into the texts and buttons of a
 * `SelectionPill`. It keeps no selection of its own: counts and marks come in as props, and
 * presses go back out through the callbacks. The mode decides the main action, and only "select"
 * adds the two mark buttons beside it.
 */
import { floatingBottom } from "@/design/floatingBottom";
import { countRender } from "@/diagnostics/performanceProbes";
import { MERGE_MAX_SOURCES, MERGE_MIN_SOURCES } from "@/domain";
import { useStore } from "@/lib/useStore";
import type { MessageMarkState } from "@/message/actions";
import { safeAreaInsets } from "@/platform/window";
import type { MessageMarkKind } from "@/repositories/client";
import { countText } from "@/strings/counts";
import type { StringTable } from "@/strings/table";
import { fillTemplate } from "@/strings/template";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { deletionTexts } from "@/strings/web/deletion";
import styles from "./MergeSelectionBar.module.css";
import { SelectionPill, type SelectionPillProps } from "./SelectionPill";
import type { SelectionMode } from "./timelineSelection";

interface MergeSelectionBarProps {
  mode: SelectionMode;
  count: number;
  /** Some are combined messages, whose originals return when these are deleted. */
  originalsReturn: boolean;
  /** The marks that every selected message carries. */
  allMarked: MessageMarkState;
  onCancel(): void;
  onMerge(): void;
  onMove(): void;
  onDelete(): void;
  /**
   * `on` is the state that the messages are to have afterwards, not a request to flip each one.
   */
  onMark(kind: MessageMarkKind, on: boolean): void;
}

function statusOf(count: number, strings: StringTable): string {
  if (count === 0) return strings.selectMessages;
  const status = countText(strings, "messagesSelected", count);
  // The limit is named only once it is passed; a selection of exactly `MERGE_MAX_SOURCES` shows
  // the plain count. It is added in every mode, though only merging is blocked by it.
  return count > MERGE_MAX_SOURCES ? `${status} · ${strings.upTo} ${MERGE_MAX_SOURCES}` : status;
}

function mainAction(
  { mode, count, originalsReturn, onMerge, onMove, onDelete }: MergeSelectionBarProps,
  strings: StringTable,
  { originalsReturnShort }: ReturnType<typeof deletionTexts>,
): SelectionPillProps["action"] {
  if (mode === "move") {
    const label = `${strings.moveSelected} ${count}`;
    return { label, hint: strings.moveSelectedHint, icon: "move", disabled: count === 0, onPress: onMove };
  }
  if (mode === "merge") {
    // Too few and too many both disable the button, but only too few changes the hint. Too many is
    // explained by the status text instead.
    const tooFew = count < MERGE_MIN_SOURCES;
    return {
      label: `${strings.combine} ${count}`,
      hint: tooFew ? strings.selectAtLeastTwo : strings.combineSelectedHint,
      icon: "merge",
      disabled: tooFew || count > MERGE_MAX_SOURCES,
      onPress: onMerge,
    };
  }
  // What remains is "delete" and "select", which share this action. It is the only one with a
  // `confirm`, so the pill asks before `onDelete` runs, while moving and merging start at the
  // first press.
  const question = countText(strings, "deleteMessages", count);
  return {
    label: `${strings.delete} ${count}`,
    hint: strings.deleteSelectedHint,
    icon: "delete",
    danger: true,
    disabled: count === 0,
    confirm: {
      question: originalsReturn ? fillTemplate(originalsReturnShort, { text: question }) : question,
      label: strings.delete,
      back: strings.cancel,
    },
    onPress: onDelete,
  };
}

/** Stands at the foot of its positioned parent while messages are being chosen. */
export function MergeSelectionBar(props: MergeSelectionBarProps) {
  countRender("selection_bar");
  const { mode, count, allMarked, onCancel, onMark } = props;
  const { strings } = useAppLanguage();
  const bottom = useStore(safeAreaInsets, (insets) => floatingBottom(insets.bottom, 0));

  const markButton = (kind: MessageMarkKind) => {
    // The result is used both as a key of the strings and as an icon name, so "favorite" needs an
    // "unfavorite" in both places, and "pin" an "unpin".
    const action = allMarked[kind] ? (`un${kind}` as const) : kind;
    return {
      label: `${strings[action]} ${count}`,
      icon: action,
      disabled: count === 0,
      testID: `selection-${kind}`,
      // With three messages selected and two of them pinned, `allMarked.pin` is false and the
      // press pins all three. Only when every one is pinned does it take the pins off.
      onPress: () => onMark(kind, !allMarked[kind]),
    };
  };

  return (
    <div
      className={styles.bar}
      style={{ bottom }}
      tabIndex={-1}
      data-takes-focus
      data-testid="merge-selection-bar"
    >
      <SelectionPill
        status={statusOf(count, strings)}
        cancel={{ label: strings.cancelSelection, onPress: onCancel }}
        secondaries={mode === "select" ? [markButton("favorite"), markButton("pin")] : []}
        action={mainAction(props, strings, useWebTexts(deletionTexts))}
      />
    </div>
  );
}
