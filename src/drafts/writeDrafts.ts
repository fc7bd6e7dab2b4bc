/*
 * Brings the stored rows for a conversation's compose draft, focus drafts and edit session in line
 * with the session state, in that order and one write at a time. Each writer puts the text under
 * way in `state.writing` before it awaits, and marks it as saved only after the storage call has
 * resolved. `writeDrafts` turns a failed write into a report and a false result, then goes on with
 * the next part.
 */
import { MessageNotFoundError, serializeMarks } from "@/domain";
import { abandonEdit } from "./afterSend";
import { type Content, type FocusContent, focusKey, isBlank, isSameContent, isSameLink } from "./content";
import { hydrateFocus, isUnread } from "./hydration";
import { durableCompose, isComposeDirty, isEditDirty, noteRowTime, type SessionState } from "./sessionState";
import type { DraftStorage } from "./storage";

const columnsOf = ({ conversationId }: SessionState, { text, marks }: Content) => ({
  conversationId,
  text,
  marksJson: serializeMarks(marks),
});

async function writeCompose(state: SessionState, { drafts }: DraftStorage): Promise<void> {
  const compose = durableCompose(state);
  // A deletion counts as writing an empty text. Null is kept for the time between writes, and
  // `writeDrafts` sets it after each attempt.
  state.writing = compose?.text ?? "";
  if (compose) {
    const { link } = compose;
    const row = {
      ...columnsOf(state, compose),
      mode: link?.kind ?? ("compose" as const),
      targetMessageId: link?.messageId ?? null,
    };
    noteRowTime(state, await drafts.upsertDraft(row));
  } else {
    await drafts.deleteDraft(state.conversationId);
  }
  state.savedCompose = compose;
}

async function writeFocus(
  state: SessionState,
  { focusDrafts }: DraftStorage,
  draft: FocusContent,
): Promise<void> {
  // Without this storage the entry simply stays pending, and the pass doesn't count it as a
  // failure.
  if (!focusDrafts) return;
  const { kind, messageId } = draft;
  state.writing = draft.text;
  if (isBlank(draft.text)) {
    await focusDrafts.deleteFocusDraft(state.conversationId, messageId, kind);
  } else {
    noteRowTime(
      state,
      await focusDrafts.upsertFocusDraft({ ...columnsOf(state, draft), originMessageId: messageId, kind }),
    );
  }
  const { outgoing, pendingFocusWrites } = state;
  // The send that comes next deletes the row, and looks here for what was typed after the press.
  if (outgoing?.from === "focus" && isSameLink(outgoing.link, draft)) return;
  // The map may hold newer text by now: if "ab" was written and "abc" is pending, the two differ
  // and the entry stays for the next pass.
  const pending = pendingFocusWrites.get(focusKey(draft));
  if (pending && isSameContent(pending, draft)) pendingFocusWrites.delete(focusKey(draft));
}

async function writeEdit(
  state: SessionState,
  { editSessions }: DraftStorage,
  onMessageGone: () => void,
): Promise<void> {
  const { edit } = state;
  state.writing = edit?.text ?? "";
  if (!edit) {
    await editSessions.deleteEditSession(state.conversationId);
    state.savedEdit = null;
    return;
  }
  try {
    noteRowTime(
      state,
      await editSessions.upsertEditSession({ ...columnsOf(state, edit), messageId: edit.messageId }),
    );
    state.savedEdit = edit;
  } catch (error) {
    // Only a missing message ends the edit. Other errors go up to `attempt` and leave `savedEdit`
    // as it was.
    if (!(error instanceof MessageNotFoundError)) throw error;
    abandonEdit(state, edit.messageId);
    onMessageGone();
  }
}

/**
 * Writes whatever differs from the rows, and says whether all of it went through. Each part is read when
 * its turn comes and counts as saved only as it was written, so a change during a write stays dirty.
 */
export async function writeDrafts(
  state: SessionState,
  storage: DraftStorage,
  onRead: () => void,
  onEditedMessageGone: () => void,
): Promise<boolean> {
  let complete = true;
  const attempt = async (write: Promise<void>) => {
    try {
      await write;
    } catch (error) {
      complete = false;
      storage.onError?.("persist", state.conversationId, error);
    }
    state.writing = null;
  };

  if (isComposeDirty(state)) await attempt(writeCompose(state, storage));
  // A copy, since `writeFocus` deletes from the map during the loop. Entries under new keys wait
  // for the next pass.
  for (const [key, entry] of [...state.pendingFocusWrites]) {
    if (isUnread(state, entry)) {
      await hydrateFocus(state, storage, entry);
      onRead();
    }
    // A stored draft that couldn't be read is never written over.
    if (isUnread(state, entry)) complete = false;
    else await attempt(writeFocus(state, storage, state.pendingFocusWrites.get(key) ?? entry));
  }
  if (isEditDirty(state)) await attempt(writeEdit(state, storage, onEditedMessageGone));
  return complete;
}
