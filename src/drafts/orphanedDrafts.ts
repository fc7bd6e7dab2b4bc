import { appendContent, type FocusContent, focusKey, isSameLink, NO_CONTENT, storedContent } from "./content";
import { noteRowTime, type SessionState, setFocusContent } from "./sessionState";
import type { DraftStorage } from "./storage";

function returnToCompose(state: SessionState, draft: FocusContent): void {
  const { compose, carry } = state;
  const carried = isSameLink(carry, draft) ? carry : null;
  if (carried) state.carry = null;
  setFocusContent(state, draft, NO_CONTENT);
  state.compose = { ...appendContent(compose, draft), link: compose.link ?? carried?.link ?? null };
}

/**
 * Moves the focus drafts whose message has gone to the end of the compose draft, and says whether there were any.
 * The session does this, not the command that takes the message away: a row that the worker had changed would
 * be written over by what is being typed. Until it is done the rows stay, so the next page can do it as well.
 */
export async function takeOrphanedDrafts(state: SessionState, storage: DraftStorage): Promise<boolean> {
  // The rows are complete only when every focus draft has been written.
  if (!storage.focusDrafts || !state.mayHaveOrphans || state.pendingFocusWrites.size > 0) return false;
  state.mayHaveOrphans = false;
  const rows = await storage.focusDrafts.listOrphans(state.conversationId);
  for (const row of rows) noteRowTime(state, row);
  const taken = rows
    .map((row) => ({ kind: row.kind, messageId: row.originMessageId, ...storedContent(row) }))
    // The draft of the open view is taken when that view closes, and one with a newer change when that is stored.
    .filter((draft) => !isSameLink(state.focus, draft) && !state.pendingFocusWrites.has(focusKey(draft)));
  for (const draft of taken) returnToCompose(state, draft);
  if (taken.length < rows.length) state.mayHaveOrphans = true;
  return taken.length > 0;
}
