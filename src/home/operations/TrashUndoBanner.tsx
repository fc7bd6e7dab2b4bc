/*
 * Shows the offer to undo a deletion for six seconds and hands the answer to `operations`.
 * Dismissal names the offer by its key, and while the undo is busy a label for the running restore
 * goes along.
 */
import { UndoFeedback } from "@/design/banner/UndoFeedback";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { HomeOperations, TrashUndo } from "./homeOperations";

const LIFETIME_MS = 6000;

export function TrashUndoBanner({ undo, operations }: { undo: TrashUndo; operations: HomeOperations }) {
  const { strings } = useAppLanguage();
  const dismiss = useLatestCallback(() => operations.dismissUndo(undo.key));
  return (
    <UndoFeedback
      text={strings.movedToTrash}
      lifetimeMs={LIFETIME_MS}
      undo={{ label: strings.undo, hint: strings.undoTrashHint }}
      busyLabel={undo.busy ? strings.trashRestore : undefined}
      onUndo={operations.undoDelete}
      onDismiss={dismiss}
    />
  );
}
