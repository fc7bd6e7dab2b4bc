import { useStore } from "@/lib/useStore";
import type { MarkedMessage, MessageMarkKind } from "@/repositories/client";
import { MergeSelectionBar } from "../../operations/selection/MergeSelectionBar";
import type { TimelineSelection } from "../../operations/selection/timelineSelection";
import type { ScreenProps } from "../useConversationScreen";

/** The bar of a running selection, joined to the screen's flows and marks. */
export function ScreenSelectionBar({ screen, selection }: ScreenProps & { selection: TimelineSelection }) {
  const { marks } = screen;
  const { flow, move } = screen.selection;
  const selected = useStore(selection.selected);
  const selectedIds = () => flow.selectedMessages().map(({ id }) => id);
  const holdsAll = (list: readonly MarkedMessage[]) =>
    selected.size > 0 && list.filter(({ messageId }) => selected.has(messageId)).length === selected.size;

  function mark(kind: MessageMarkKind, on: boolean) {
    for (const id of selectedIds()) marks.toggle(id, kind, on);
    flow.cancelSelection();
  }

  return (
    <MergeSelectionBar
      mode={selection.mode}
      count={selected.size}
      holdsCombined={[...selected.values()].some(({ merge }) => merge && !merge.originalsGone)}
      allMarked={{ favorite: holdsAll(marks.favorites), pin: holdsAll(marks.pins) }}
      onCancel={flow.cancelSelection}
      onMerge={flow.openSheet}
      onMove={() => move.requestMoveMany(selectedIds())}
      onDelete={flow.requestDelete}
      onMark={mark}
    />
  );
}
