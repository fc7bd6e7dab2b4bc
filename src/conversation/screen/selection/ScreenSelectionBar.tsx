import { screensCovered } from "@/design/layers/layerStack";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import type { MarkedMessage, MessageMarkKind } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { MergeSelectionBar } from "../../operations/selection/MergeSelectionBar";
import type { SelectedMessage, TimelineSelection } from "../../operations/selection/timelineSelection";
import type { ScreenProps } from "../useConversationScreen";

/** Whether the deletion of these combined messages brings back an original. */
function useOriginalsReturn(combined: readonly SelectedMessage[]): boolean {
  const { messages } = useDatabase();
  const { value } = useLiveQuery({
    key: combined.length > 0 ? combined.map(({ id }) => id).join() : null,
    async read() {
      // One by one, as the first one mostly answers it.
      for (const { id } of combined) {
        const merge = (await messages.getMessage(id))?.merge;
        if (merge && !merge.originalsGone) return true;
      }
      return false;
    },
    rereadOn: ({ type }) => type === "message.deleted",
    keepPrevious: true,
  });
  return combined.length > 0 && value === true;
}

/** The bar of a running selection, joined to the screen's flows and marks. */
export function ScreenSelectionBar({ screen, selection }: ScreenProps & { selection: TimelineSelection }) {
  const { marks, active, info } = screen;
  const { flow, move } = screen.selection;
  const selected = useStore(selection.selected);
  const originalsReturn = useOriginalsReturn([...selected.values()].filter(({ combined }) => combined));
  const holdsAll = (list: readonly MarkedMessage[]) =>
    selected.size > 0 && list.filter(({ messageId }) => selected.has(messageId)).length === selected.size;

  // What a press opens comes after a read, and mustn't take away what was opened meanwhile.
  const isInFront = useLatestCallback(() => active && !info.presented && !screensCovered.getSnapshot());

  function mark(kind: MessageMarkKind, on: boolean) {
    for (const id of flow.selectedIds()) marks.toggle(id, kind, on);
    flow.cancelSelection();
  }

  return (
    <MergeSelectionBar
      mode={selection.mode}
      count={selected.size}
      originalsReturn={originalsReturn}
      allMarked={{ favorite: holdsAll(marks.favorites), pin: holdsAll(marks.pins) }}
      onCancel={flow.cancelSelection}
      onMerge={() => flow.openSheet(isInFront)}
      onMove={() => move.requestMoveMany(flow.selectedIds, isInFront)}
      onDelete={flow.requestDelete}
      onMark={mark}
    />
  );
}
