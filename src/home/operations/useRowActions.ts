/*
 * Turns an action chosen on a row into work: rename, share and tags put the row into state for the
 * hook's user to show, duplicate and delete ask a question first, and the two toggles call the
 * operations at once. The three held rows are independent, and each stays until its own end
 * function sets it back to null.
 */
import { useState } from "react";
import { beginTransition, stepTransition } from "@/diagnostics/transitionProbes";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { ConversationRowVM } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { ConversationAction } from "../row/rowActions";
import type { HomeOperations } from "./homeOperations";
import { askToDuplicate, askToMoveToTrash } from "./questions";

/** Runs what was chosen on a row, and holds the row that is being customised, exported or tagged. `runAction` keeps its identity. */
export function useRowActions(operations: HomeOperations) {
  const { strings } = useAppLanguage();
  // Holds the row object as it was handed in, not its id, so a newer object for the same
  // conversation doesn't replace it.
  const [customized, setCustomized] = useState<ConversationRowVM | null>(null);
  const [exported, setExported] = useState<ConversationRowVM | null>(null);
  const [tagged, setTagged] = useState<ConversationRowVM | null>(null);

  const runAction = useLatestCallback((row: ConversationRowVM, action: ConversationAction) => {
    beginTransition(`menu_${action}`);
    stepTransition("action_delivered");
    // A Record over the whole union: an action added to `ConversationAction` doesn't compile until
    // it has an entry here.
    const actions: Record<ConversationAction, () => unknown> = {
      rename: () => setCustomized(row),
      duplicate: () => askToDuplicate(strings, 1, () => operations.duplicate(row.id)),
      share: () => setExported(row),
      tags: () => setTagged(row),
      "toggle-pin": () => operations.togglePin(row),
      "toggle-archive": () => operations.toggleArchive(row),
      delete: () => askToMoveToTrash(strings, () => operations.deleteOne(row.id)),
    };
    actions[action]();
  });

  return {
    runAction,
    customized,
    endCustomizing: () => setCustomized(null),
    exported,
    endExporting: () => setExported(null),
    tagged,
    endTagging: () => setTagged(null),
  };
}
