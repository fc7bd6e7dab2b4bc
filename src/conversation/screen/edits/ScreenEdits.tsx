/*
 * Mounts a lazily loaded sheet for each of two stores in edits that holds a value. The asset's id
 * is the key, so another asset starts with fresh state. A choice leaves in two steps: done lets
 * its sheet slide away, then null unmounts it. A saved trim goes to takeVideo, which empties the
 * trim store and, for a sent video, sets the choice.
 */
import { LazyView, lazyComponent } from "@/design/LazyView";
import { useChangeCauses } from "@/diagnostics/useChangeCauses";
import { useOnChange } from "@/lib/useOnChange";
import { useStore } from "@/lib/useStore";
import { useComposerDraftStore } from "@/shell/DatabaseProvider";
import type { ScreenProps } from "../useConversationScreen";
import { choiceSheet } from "./attachmentEdits";

const trimSheet = lazyComponent(() =>
  import("@/media/editing/video/VideoTrimSheet").then((code) => code.VideoTrimSheet),
);

/** The trim sheet, and the question that follows the edit of a sent attachment. */
export function ScreenEdits({ screen: { conversationId, edits } }: ScreenProps) {
  const choice = useStore(edits.choice);
  const trim = useStore(edits.trim);
  const { keepSideText } = useComposerDraftStore().session(conversationId);
  // The caption that was written in the editor waits for this choice too.
  const waits = choice?.done === false;
  // Acts only when the waiting ends: done going from false to true, or the choice becoming null,
  // makes waits false and clears the side text.
  useOnChange(waits, () => waits || keepSideText(null));
  useChangeCauses({ editChoice: choice, videoTrim: trim });
  return (
    <>
      {choice && (
        <LazyView
          key={choice.edited.id}
          of={choiceSheet}
          onMissing={edits.keepEdited}
          conversationId={conversationId}
          choice={choice}
          onDone={() => edits.choice.set({ ...choice, done: true })}
          onClose={() => edits.choice.set(null)}
        />
      )}
      {trim && (
        <LazyView
          key={trim.id}
          of={trimSheet}
          onMissing={() => edits.trim.set(null)}
          asset={trim}
          onCancel={() => edits.trim.set(null)}
          onSave={(result) => edits.takeVideo(trim, result)}
        />
      )}
    </>
  );
}
