import { type MarkedText, trimWithMarks } from "@/domain";
import { isSameContent, messageContent } from "@/drafts/content";
import type { ComposerSession } from "@/drafts/types";
import type { DatabaseClient, MergeResult } from "@/repositories/client";
import { countText } from "@/strings/counts";
import { currentAppLanguage } from "@/strings/language";
import { offerUndo } from "../undoBanner";

interface Combined {
  result: MergeResult;
  /** The texts of the originals. */
  prefilled: MarkedText;
  /** What they were combined under. */
  typed: MarkedText;
}

type UndoCommands = Pick<DatabaseClient, "undoMerge"> & {
  messages: Pick<DatabaseClient["messages"], "getMessage">;
};

/** Answers whether the combination had words of its own, which wait for its preview now. */
async function undoCombination(
  db: UndoCommands,
  { result, prefilled, typed }: Combined,
  keepWaiting: ComposerSession["keepWaiting"],
): Promise<boolean> {
  const { mergeId, sourceMessageIds: sourceIds } = result;
  const combined = await db.messages.getMessage(result.message.id);
  const stored = messageContent(combined ?? result.message);
  const originals = messageContent(trimWithMarks(prefilled.text, prefilled.marks));
  if (combined?.deletedAt !== null || isSameContent(stored, originals)) {
    await db.undoMerge({ mergeId });
    return false;
  }
  const wasEdited = !isSameContent(stored, messageContent(result.message));
  // Before the undo, or a page that ends right after it would take the words along.
  const drop = keepWaiting({ kind: "combination", sourceIds, ...(wasEdited ? stored : typed) });
  try {
    await db.undoMerge({ mergeId });
  } catch (error) {
    // Where the combination can't be read either, they wait, as it may have gone.
    if ((await db.messages.getMessage(result.message.id))?.deletedAt === null) drop();
    throw error;
  }
  return true;
}

/** Says that messages were combined, and offers to undo it. */
export function offerCombinationUndo(
  db: UndoCommands,
  combined: Combined,
  keepWaiting: ComposerSession["keepWaiting"],
  onWordsReturned: () => void,
): void {
  const { strings } = currentAppLanguage();
  offerUndo({
    topic: "merge",
    text: countText(strings, "messagesCombined", combined.result.sourceMessageIds.length),
    label: strings.undoCombine,
    hint: strings.undoCombineHint,
    undoing: strings.undoingCombination,
    undone: strings.combinationUndone,
    failed: strings.undoCombinationFailed,
    failureCode: "merge_undo_failed",
    async undo() {
      if (await undoCombination(db, combined, keepWaiting)) onWordsReturned();
    },
  });
}
