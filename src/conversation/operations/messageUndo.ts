/*
 * Takes back a reply, a continuation or a combination. A request passes the checks in the handler,
 * waits for a confirmation if it concerns a combination, and then runs under a flag that lets one
 * undo through at a time. What happens depends on the composer: in a reply focus the reply is
 * deleted and its content returned for rewriting, elsewhere only the link is removed and the
 * message stays. Success is announced, and an error from any step ends in one alert.
 */
import { confirm } from "@/design/alerts/confirm";
import type { ComposerDraftStore } from "@/drafts/store";
import type { ComposerSession } from "@/drafts/types";
import { attachmentTray } from "@/media/tray/attachmentTray";
import type { MessageActionId } from "@/message/actions";
import type { MessageViewModel } from "@/message/messageViewModel";
import { showAlert } from "@/platform/alert";
import { announce } from "@/platform/announce";
import type { UndoMessageRelationInput } from "@/repositories/client";
import { currentAppLanguage } from "@/strings/language";

/**
 * Picks the ids that start with "undo", so a new one joins this type by its name alone.
 */
export type UndoAction = Extract<MessageActionId, `undo${string}`>;

export interface MessageUndoInputs {
  conversationId: string;
  canModify: boolean;
  composerDrafts: Pick<ComposerDraftStore, "session">;
  undoMerge: (input: { mergeId: string }) => Promise<unknown>;
  undoMessageRelation: (input: UndoMessageRelationInput) => Promise<unknown>;
  deleteMessage: (input: { messageId: string }) => Promise<unknown>;
  /** The text of an undone reply stands in the composer again. */
  onReturnedToComposer: () => void;
}

export type MessageUndoHandler = (message: MessageViewModel, action: UndoAction) => void;

/** Ends the edit of a message that is gone; a save under way is waited for. */
function endEditOf(messageId: string, session: ComposerSession): void {
  const { editingMessageId, sending } = session.getSnapshot();
  if (editingMessageId !== messageId) return;
  if (!sending) {
    session.cancelEdit();
    return;
  }
  // Cancelling waits until the save has settled. The check then starts afresh, since a save that
  // succeeded may already have ended the edit, or another may have begun.
  const stop = session.subscribe(() => {
    if (session.getSnapshot().sending) return;
    // Unsubscribed first, so that a change made by cancelling doesn't call this listener again.
    stop();
    endEditOf(messageId, session);
  });
}

function returnToComposer({ text, marks, assets }: MessageViewModel, session: ComposerSession): void {
  // The focus may have closed while the reply was being deleted; its words must land somewhere all the same.
  if (!session.restoreIntoFocus({ text, marks }) && text.trim() !== "") {
    const written = session.getSnapshot().text;
    // A draft of "new" and a reply "my answer" become "new" and "my answer" on two lines; a blank
    // draft is replaced.
    session.setText(written.trim() === "" ? text : `${written}\n${text}`);
  }
  if (assets?.length) attachmentTray.add(session.conversationId, assets);
}

async function undo(
  message: MessageViewModel,
  action: UndoAction,
  session: ComposerSession,
  inputs: MessageUndoInputs,
): Promise<void> {
  const { conversationId, undoMerge, undoMessageRelation, deleteMessage } = inputs;
  if (action === "undoCombine") {
    if (!message.merge) return;
    // If this rejects, the lines below are skipped and an open edit of the combination survives.
    await undoMerge({ mergeId: message.merge.mergeId });
    endEditOf(message.id, session);
    return announce(currentAppLanguage().strings.combinationUndone);
  }
  const isReply = action === "undoReply";
  // A continuation is never returned to the composer, even in a reply focus; it goes on to the
  // detaching below.
  if (isReply && session.getSnapshot().focusKind === "reply") {
    // The reply is about to be deleted, and what the tray can't take would be lost with it.
    if (!attachmentTray.hasRoomFor(conversationId, message.assets ?? []))
      return showAlert(currentAppLanguage().strings.galleryTrayFull);
    // Deleted before it is returned: were the deletion to fail afterwards, the same words would
    // stand both in the conversation and in the composer.
    await deleteMessage({ messageId: message.id });
    returnToComposer(message, session);
    inputs.onReturnedToComposer();
    return announce(currentAppLanguage().strings.replyReturned);
  }
  const target = isReply ? message.relation : message.continuation;
  // A message without such a link has nothing to undo, and nothing is announced.
  if (!target) return;
  await undoMessageRelation({
    conversationId,
    sourceMessageId: message.id,
    relationType: isReply ? "reply" : "continuation",
    expectedTargetMessageId: target.targetMessageId,
  });
  announce(currentAppLanguage().strings.relationUndone);
}

/** The function that undoes a reply, a continuation or a combination, one at a time. It returns at once. */
export function createMessageUndoHandler(readInputs: () => MessageUndoInputs): MessageUndoHandler {
  let inFlight = false;
  const mayStart = () => readInputs().canModify && !inFlight;

  async function run(message: MessageViewModel, action: UndoAction): Promise<void> {
    // Checked again although the handler has just done so, because a confirmation may have stood
    // open while the conversation was closed or another undo began.
    if (!mayStart() || !message.isOwn || message.isDeleted) return;
    const inputs = readInputs();
    // Session and inputs are fixed here for the whole run, so a reply returns to the conversation
    // it came from even if another is opened meanwhile.
    const session = inputs.composerDrafts.session(inputs.conversationId);
    if (session.getSnapshot().sending) return;
    // Set with no await since the check above, so two quick presses can't both pass.
    inFlight = true;
    try {
      await undo(message, action, session, inputs);
    } catch {
      const { strings } = currentAppLanguage();
      const title = action === "undoCombine" ? strings.undoCombinationFailed : strings.undoRelationFailed;
      showAlert(title, strings.nothingChanged);
    } finally {
      inFlight = false;
    }
  }

  return (message, action) => {
    // Spares the user a question whose answer could have no effect.
    if (!mayStart()) return;
    if (action !== "undoCombine") return void run(message, action);
    const { strings } = currentAppLanguage();
    const { undoCombineQuestion: title, undoCombineBody, restoreOriginals } = strings;
    confirm(
      { title, message: undoCombineBody, action: restoreOriginals, destructive: true },
      () => void run(message, action),
    );
  };
}
