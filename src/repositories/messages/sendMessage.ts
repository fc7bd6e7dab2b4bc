/*
 * Turns one send request into a stored message with everything that belongs to it. Text, length,
 * marks and the link are worked out first, without touching the database, so a malformed request
 * fails before a transaction opens. Inside the transaction the target is checked, then the message
 * is created, because attachments, marks and the relation need its id, and the draft goes last. An
 * error at any step undoes the ones before it.
 */
import {
  assertMessageLength,
  ConflictingRelationContextError,
  ContinuationTargetUnavailableError,
  EmptyMessageError,
  normalizeMessageText,
  ReplyTargetUnavailableError,
  trimWithMarks,
} from "@/domain";
import { attachAssetsToMessage } from "../assets/attachments";
import { type RepositoryContext, type Shared, withTransaction } from "../context";
import type { MessageWithRelation, RelationType } from "../records/types";
import type { DraftRepository } from "../unsent/composeDrafts";
import { isEditableTarget } from "../unsent/editSessions";
import { removeFocusDraft } from "../unsent/focusDrafts";
import { type MessageRepository, readRequired } from "./messageRepository";
import { replaceMessageTextMarks } from "./textMarks";
import type { SendMessageInput } from "./types";

interface Link {
  type: RelationType;
  targetId: string;
}

/**
 * Keyed by relation type, so that linkOf's answer picks the error directly. Both classes are
 * constructed with the target's id.
 */
const TARGET_UNAVAILABLE = {
  reply: ReplyTargetUnavailableError,
  continuation: ContinuationTargetUnavailableError,
};

/**
 * Answers the one link a message may have, or null. A reply and a continuation exclude each other,
 * and a focus draft must belong to the very message being linked. A focus draft for message A
 * without replyToMessageId A is therefore a conflict, not an unlinked send.
 */
function linkOf({ replyToMessageId, continueFromMessageId, draft }: SendMessageInput): Link | null {
  if (
    (replyToMessageId != null && continueFromMessageId != null) ||
    (draft?.kind === "focus" && draft.originMessageId !== replyToMessageId) ||
    (draft?.kind === "continue-focus" && draft.targetMessageId !== continueFromMessageId)
  ) {
    throw new ConflictingRelationContextError();
  }
  if (replyToMessageId != null) return { type: "reply", targetId: replyToMessageId };
  return continueFromMessageId != null ? { type: "continuation", targetId: continueFromMessageId } : null;
}

/** Posts a message with its attachments, marks and link and uses up its draft: all of it, or nothing. */
export function createSendMessage(
  ctx: RepositoryContext,
  messages: Shared<MessageRepository>,
  drafts: Shared<DraftRepository>,
) {
  // Takes the transaction's context as a parameter, so that the removal is undone with the rest.
  // No draft given means the compose draft; kind "none" matches no branch and removes nothing.
  async function consumeDraft(ctx: RepositoryContext, { conversationId, draft }: SendMessageInput) {
    if (!draft) await drafts.within(ctx).deleteDraft(conversationId);
    else if (draft.kind === "focus") {
      await removeFocusDraft(ctx.driver, conversationId, draft.originMessageId, "reply");
    } else if (draft.kind === "continue-focus") {
      await removeFocusDraft(ctx.driver, conversationId, draft.targetMessageId, "continue");
    }
  }

  return async function sendMessage(input: SendMessageInput): Promise<MessageWithRelation> {
    const { id, conversationId, assetIds = [] } = input;
    const text = normalizeMessageText(input.text) ?? (assetIds.length > 0 ? "" : null);
    if (text === null) throw new EmptyMessageError();
    assertMessageLength(text);
    // The offsets refer to input.text, so the marks must be trimmed together with that and not
    // with the already shortened text.
    const marks = input.marks && text ? trimWithMarks(input.text, input.marks).marks : [];
    const link = linkOf(input);

    return withTransaction(ctx, async (ctx) => {
      if (link && !(await isEditableTarget(ctx.driver, conversationId, link.targetId))) {
        throw new TARGET_UNAVAILABLE[link.type](link.targetId);
      }
      const repository = messages.within(ctx);
      const message = await repository.createMessage({ id, conversationId, authorId: ctx.localUserId, text });
      if (assetIds.length > 0) await attachAssetsToMessage(ctx, message.id, assetIds, input.assetCaptions);
      if (marks.length > 0) await replaceMessageTextMarks(ctx.driver, message.id, marks, text);
      if (link) {
        await ctx.driver.runAsync(
          `INSERT INTO message_relations (id, source_message_id, target_message_id, relation_type, created_at_ms)
           VALUES (?, ?, ?, ?, ?)`,
          [ctx.ids.create(), message.id, link.targetId, link.type, message.createdAt],
        );
      }
      await consumeDraft(ctx, input);
      // The message from createMessage predates its attachments, marks and relation, so it is read
      // again if there are any. A plain message is answered as it is.
      return assetIds.length > 0 || marks.length > 0 || link ? readRequired(repository, message.id) : message;
    });
  };
}
