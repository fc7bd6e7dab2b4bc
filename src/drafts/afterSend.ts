import { sliceMarks } from "@/domain";
import {
  appendContent,
  type ComposeLink,
  type Content,
  contentOf,
  focusKey,
  isBlank,
  isSameComposerText,
  isSameLink,
  NO_CONTENT,
} from "./content";
import { followSent } from "./focusCarry";
import {
  type OutgoingMessage,
  type SessionState,
  setFocusContent,
  setShownContent,
  shownContent,
} from "./sessionState";

/**
 * A quick hand begins the next message before the last has left the field; kept whole, the text would be
 * sent twice. A text that was changed in any other way stays as it is.
 */
function unsentPart(content: Content, sentText: string): Content {
  const { text, marks } = content;
  if (isSameComposerText(text, sentText)) return NO_CONTENT;
  if (!text.startsWith(sentText)) return contentOf(content);
  const start = sentText.length + Number(text.startsWith("\n", sentText.length));
  const added = text.slice(start);
  return isBlank(added) ? NO_CONTENT : { text: added, marks: sliceMarks(marks, { start, end: text.length }) };
}

function clearSentCompose(state: SessionState, text: string, link: ComposeLink | null, sentId: string): void {
  state.savedCompose = null;
  state.compose = { ...state.compose, ...unsentPart(state.compose, text) };
  if (state.compose.text === "") state.restored = false;
  if (isSameLink(state.compose.link, link)) state.compose = { ...state.compose, link: null };
  followSent(state, link, sentId);
}

function clearSentFocus(state: SessionState, text: string, target: ComposeLink, sentId: string): void {
  const { focus, pendingFocusWrites } = state;
  const key = focusKey(target);
  if (isSameLink(state.carry, target)) state.carry = null;
  const typed = isSameLink(focus, target) ? focus : pendingFocusWrites.get(key);
  setFocusContent(state, target, unsentPart(typed ?? NO_CONTENT, text));
  followSent(state, target, sentId);
  // The send has deleted the stored draft.
  if (!pendingFocusWrites.get(key)?.text) pendingFocusWrites.delete(key);
}

/** Takes a sent text out of the drafts, as the database has. What was typed meanwhile stays. */
export function clearSent(state: SessionState, sent: OutgoingMessage, sentId: string): void {
  if (sent.from === "compose") clearSentCompose(state, sent.text, sent.link, sentId);
  else clearSentFocus(state, sent.text, sent.link, sentId);
}

/** Leaves the edit. What of it stands in no message goes to the end of the draft beneath. */
function endEdit(state: SessionState, unsaved: Content): void {
  state.edit = null;
  if (!isBlank(unsaved.text)) setShownContent(state, appendContent(shownContent(state), unsaved));
}

/** Words added during the save begin the next message; after any other change the edit stays open. */
export function clearSavedEdit(state: SessionState, messageId: string, savedText: string): void {
  const { edit } = state;
  state.savedEdit = undefined;
  if (edit?.messageId !== messageId) return;
  if (isSameComposerText(edit.text, savedText) || edit.text.startsWith(savedText))
    endEdit(state, unsentPart(edit, savedText));
  else state.uneditedText = savedText;
}

/** Ends the edit of a message that is gone, and has the next write make sure that its row is gone too. */
export function abandonEdit(state: SessionState, messageId: string): void {
  const { edit } = state;
  state.savedEdit = undefined;
  if (edit?.messageId !== messageId) return;
  endEdit(state, edit.text === state.uneditedText ? NO_CONTENT : edit);
  state.editTargetGone = true;
}
