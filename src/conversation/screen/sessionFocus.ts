import { SendInProgressError } from "@/drafts/errors";
import type { ComposerSession, FocusKind } from "@/drafts/types";

export interface FocusTarget {
  kind: FocusKind;
  messageId: string;
}

/** Answers whether a running send stood in the way. No other refusal is worth a second try. */
function isRefusedForNow(session: ComposerSession, target: FocusTarget | null): boolean {
  try {
    if (!target) session.exitFocus();
    else if (target.kind === "reply") session.enterFocus(target.messageId);
    else session.enterContinueFocus(target.messageId);
    return false;
  } catch (error) {
    return error instanceof SendInProgressError;
  }
}

/**
 * Opens the target's draft in the session, or closes the open one. While a send runs it waits and then
 * tries exactly once more. Returns a function that ends that wait.
 */
export function moveSessionFocus(session: ComposerSession, target: FocusTarget | null): () => void {
  if (!isRefusedForNow(session, target)) return () => {};
  const stopWaiting = session.subscribe(() => {
    if (session.getSnapshot().sending) return;
    stopWaiting();
    isRefusedForNow(session, target);
  });
  return stopWaiting;
}
