import {
  appendContent,
  type ComposeLink,
  type Content,
  focusKey,
  isSameLink,
  NO_CONTENT,
  storedContent,
} from "./content";
import { type SessionState, setFocusContent } from "./sessionState";
import type { DraftStorage } from "./storage";

function returnToCompose(state: SessionState, target: ComposeLink, content: Content): void {
  const { compose, carry } = state;
  const carried = isSameLink(carry, target) ? carry : null;
  if (carried) state.carry = null;
  setFocusContent(state, target, NO_CONTENT);
  state.compose = { ...appendContent(compose, content), link: compose.link ?? carried?.link ?? null };
}

/**
 * Moves the focus drafts whose message has gone to the end of the compose draft, and says whether there were any.
 * The session does this, not the command that takes the message away: a row that the worker had changed would
 * be written over by what is being typed. Until it is done the rows stay, so the next page can do it as well.
 */
export async function takeStrandedDrafts(state: SessionState, storage: DraftStorage): Promise<boolean> {
  // Only when all are written do the rows tell which there are.
  if (!storage.focusDrafts || !state.mayHaveStranded || state.pendingFocusWrites.size > 0) return false;
  state.mayHaveStranded = false;
  try {
    const rows = await storage.focusDrafts.listStranded(state.conversationId);
    const taken = rows
      .map((row) => ({ kind: row.kind, messageId: row.originMessageId, ...storedContent(row) }))
      // The open one is taken when it closes, and one that has changed meanwhile when it is written.
      .filter((draft) => !isSameLink(state.focus, draft) && !state.pendingFocusWrites.has(focusKey(draft)));
    for (const draft of taken) returnToCompose(state, draft, draft);
    if (taken.length < rows.length) state.mayHaveStranded = true;
    return taken.length > 0;
  } catch (error) {
    state.mayHaveStranded = true;
    throw error;
  }
}

/** A moved message has taken its focus drafts along, with what had been carried into them. */
export function leaveToMovedMessage(state: SessionState, messageId: string): void {
  const { carry, pendingFocusWrites } = state;
  if (carry?.messageId === messageId && !pendingFocusWrites.has(focusKey(carry))) state.carry = null;
}
