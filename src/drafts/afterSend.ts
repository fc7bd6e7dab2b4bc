import { sliceMarks } from "@/domain";
import {
  type ComposeLink,
  type Content,
  contentOf,
  focusContent,
  focusKey,
  isBlank,
  isSameComposerText,
  isSameLink,
  NO_CONTENT,
} from "./content";
import { type OutgoingMessage, type SessionState, setFocusContent } from "./sessionState";

/**
 * A quick hand begins the next message before the last has left the field; kept whole, the text would be
 * sent twice. A text that was changed in any other way stays as it is.
 */
function unsentPart(content: Content, sentText: string): Content {
  const { text, marks } = content;
  if (isSameComposerText(text, sentText)) return NO_CONTENT;
  if (!text.startsWith(sentText)) return contentOf(content);
  const added = text.slice(sentText.length);
  return isBlank(added)
    ? NO_CONTENT
    : { text: added, marks: sliceMarks(marks, { start: sentText.length, end: text.length }) };
}

function clearSentCompose(state: SessionState, text: string, link: ComposeLink | null): void {
  state.savedCompose = null;
  state.compose = { ...state.compose, ...unsentPart(state.compose, text) };
  if (state.compose.text === "") state.restored = false;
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

  const remaining = unsentPart(focus, text);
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
