import {
  type ComposeLink,
  focusContent,
  focusKey,
  isSameComposerText,
  isSameLink,
  NO_CONTENT,
} from "./content";
import { type OutgoingMessage, type SessionState, setFocusContent } from "./sessionState";

function clearSentCompose(state: SessionState, text: string, link: ComposeLink | null): void {
  state.savedCompose = null;
  if (isSameComposerText(state.compose.text, text)) {
    state.compose = { ...state.compose, ...NO_CONTENT };
    state.restored = false;
  }
  if (isSameLink(state.compose.link, link)) state.compose = { ...state.compose, link: null };
}

function clearSentFocus(state: SessionState, text: string, target: ComposeLink, sentId: string): void {
  const { focus, pendingFocusWrites } = state;
  if (isSameLink(state.carry, target)) state.carry = null;
  const isOpen = focus !== null && isSameLink(focus, target);
  const pending = pendingFocusWrites.get(focusKey(target));
  if (isOpen || (pending && isSameComposerText(pending.text, text)))
    pendingFocusWrites.delete(focusKey(target));
  if (!isOpen) return;

  const remaining = isSameComposerText(focus.text, text) ? NO_CONTENT : focus;
  state.focus =
    target.kind === "continue"
      ? { ...focusContent({ kind: "continue", messageId: sentId }, remaining), hydration: "hydrated" }
      : { ...focusContent(target, remaining), hydration: focus.hydration };
  if (remaining.text) setFocusContent(state, state.focus, remaining);
}

/** Takes a sent text out of the drafts, as the database has. What was typed meanwhile stays. */
export function clearSent(state: SessionState, sent: OutgoingMessage, sentId: string): void {
  if (sent.from === "compose") clearSentCompose(state, sent.text, sent.link);
  else clearSentFocus(state, sent.text, sent.link, sentId);
}

/** Leaves the edit of that message, and has the next write make sure that its row is gone. */
export function endEdit(state: SessionState, messageId: string): void {
  if (state.edit?.messageId === messageId) state.edit = null;
  state.savedEdit = undefined;
}
