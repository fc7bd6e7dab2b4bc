/*
 * Shows the two sheets that belong to messages of a screen, each loaded only when it is first
 * needed. The state of the move decides about the picker, and the provenance state of the screen
 * about the originals. Both sheets close by changing that state, also when their code can't be
 * shown and `onMissing` is called.
 */
import { LazyView, lazyComponent } from "@/design/LazyView";
import { useChangeCauses } from "@/diagnostics/useChangeCauses";
import { useStore } from "@/lib/useStore";
import type { ScreenProps } from "../useConversationScreen";

/**
 * `lazyComponent` is given the component itself, so the named export is taken out of the loaded
 * module.
 */
const moveSheet = lazyComponent(() =>
  import("../../operations/move/MoveDestinationSheet").then((module) => module.MoveDestinationSheet),
);
const provenanceSheet = lazyComponent(() =>
  import("../../operations/merge/ProvenanceSheet").then((module) => module.ProvenanceSheet),
);

/** The picker of a move and the originals of a combined message. */
export function SelectionSheets({ screen: { conversationId, active, selection, provenance } }: ScreenProps) {
  const { move } = selection;
  // Null while no move waits for a destination; the picker is mounted only for as long as there is
  // a value.
  const picker = useStore(move.state);
  useChangeCauses({ pMove: picker, movePreview: picker?.messageIds });
  return (
    <>
      {/* A layer lies above every screen, also above one that is pushed over this. */}
      {provenance.shown && active && (
        <LazyView
          of={provenanceSheet}
          onMissing={provenance.close}
          key={provenance.shown.destinationMessageId}
          conversationId={conversationId}
          destinationMessageId={provenance.shown.destinationMessageId}
          emphasizedSourceId={provenance.shown.emphasizedSourceId}
          highlight={provenance.highlight}
          onHighlight={provenance.setHighlight}
          lifted={provenance.lifted}
          onClose={provenance.close}
        />
      )}
      {picker && (
        <LazyView
          of={moveSheet}
          onMissing={move.dismissPicker}
          currentConversationId={conversationId}
          picker={picker}
          onSelect={move.chooseDestination}
          onClose={move.dismissPicker}
        />
      )}
    </>
  );
}
