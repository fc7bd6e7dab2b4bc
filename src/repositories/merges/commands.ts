/*
 * Combines messages of a conversation into a new one and undoes that again. A merge prepares text
 * and marks, then in one transaction checks the sources, creates the message and links them to it
 * with a merge row. The undo reads that link, deletes the combined message if it still stands and
 * removes the rows, which makes the sources visible again. Both rebind the message repository with
 * `within`, so its writes succeed or fail with the rest.
 */
import {
  DEFAULT_MERGE_MODE,
  MergeConversationUnavailableError,
  MergeNotFoundError,
  MergeSourcesInvalidError,
  resolveTypedSyntax,
  trimWithMarks,
} from "@/domain";
import { type RepositoryContext, type Shared, withTransaction } from "../context";
import type { MessageRepository } from "../messages/messageRepository";
import { requiredText } from "../messages/requiredText";
import { replaceMessageTextMarks } from "../messages/textMarks";
import { evaluateMerge, mergeCountRefusal, readMessageSelection } from "../selection/messageSelection";
import { LIST, toList } from "../sqlList";
import { clearEditSessionsForMessage } from "../unsent/editSessions";
import type { MergeInput, MergeResult, UndoMergeResult } from "./records";
import { insertMerges, readMergeSources } from "./rows";

async function orderedSources(
  { driver }: RepositoryContext,
  { conversationId, sourceMessageIds, sourceOrder }: MergeInput,
): Promise<string[]> {
  // Read inside the caller's transaction, so the sources can't change between this check and the
  // writes that rely on it.
  const selection = await readMessageSelection(driver, conversationId, sourceMessageIds);
  const merge = evaluateMerge(selection, conversationId, sourceMessageIds);
  if (merge.ok) return sourceOrder === "selection" ? [...sourceMessageIds] : merge.ordered;
  if (merge.reason === "conversation_unavailable")
    throw new MergeConversationUnavailableError(conversationId);
  // An empty selection is reported as "too_few", so callers have one reason less to handle.
  throw new MergeSourcesInvalidError(merge.reason === "empty" ? "too_few" : merge.reason, merge.messageId);
}

/** Combines messages into a new one at the end of their conversation; the sources stay unchanged. */
export function createMergeMessages(ctx: RepositoryContext, sharedMessages: Shared<MessageRepository>) {
  return async (input: MergeInput): Promise<MergeResult> => {
    const { conversationId, mode = DEFAULT_MERGE_MODE } = input;
    // Syntax is resolved before trimming, because removing it shifts the offsets: "\n# Both\n"
    // ends up as "Both" with a heading over 0–4. The prefilled text tells what was typed from what
    // was already there.
    const resolved = resolveTypedSyntax(input.text, input.marks ?? [], input.prefilledText);
    const { marks } = trimWithMarks(resolved.text, resolved.marks);
    const text = requiredText(resolved.text);
    // Needs no database, so a wrong number of sources is refused before a transaction is opened.
    const wrongCount = mergeCountRefusal(input.sourceMessageIds);
    if (wrongCount) throw new MergeSourcesInvalidError(wrongCount);

    return withTransaction(ctx, async (ctx) => {
      const { driver } = ctx;
      const messages = sharedMessages.within(ctx);
      const sourceMessageIds = await orderedSources(ctx, input);
      const created = await messages.createMessage({ conversationId, authorId: ctx.localUserId, text });
      const destinationMessageId = created.id;
      // The offsets in `marks` refer to the trimmed text, so they are stored with `text` and not
      // with the input.
      if (marks.length > 0) await replaceMessageTextMarks(driver, destinationMessageId, marks, text);

      const mergeId = ctx.ids.create();
      const { createdAt } = created;
      await insertMerges(driver, [{ id: mergeId, destinationMessageId, mode, createdAt, sourceMessageIds }]);
      // Collapsed sources leave the favourites and pins, so the combined message takes their place there.
      await driver.runAsync(
        `INSERT OR IGNORE INTO message_marks (message_id, kind, marked_at_ms)
         SELECT ?2, kind, min(marked_at_ms) FROM message_marks WHERE message_id IN ${LIST} GROUP BY kind`,
        [toList(sourceMessageIds), destinationMessageId],
      );
      ctx.emit({ type: "merge.created", conversationId, mergeId, destinationMessageId });
      // `created` dates from before the marks and the merge row were written, so the message is
      // read again to include them.
      const message = (await messages.getMessage(destinationMessageId)) ?? created;
      return { mergeId, mode, message, sourceMessageIds };
    });
  };
}

interface UndoRow {
  destinationMessageId: string;
  conversationId: string;
  authorId: string;
  /**
   * SQL comparisons arrive as 0 or 1, hence numbers and not booleans.
   */
  active: number;
  writable: number;
}

/**
 * Erases a merge, and deletes its combined message unless that has happened already. Refused where no original can
 * return, since their text stands only in that message.
 */
export function createUndoMerge(ctx: RepositoryContext, messages: Shared<MessageRepository>) {
  return ({ mergeId }: { mergeId: string }): Promise<UndoMergeResult> =>
    withTransaction(ctx, async (ctx) => {
      const { driver } = ctx;
      const merge = await driver.getFirstAsync<UndoRow>(
        `SELECT m.id AS destinationMessageId, c.id AS conversationId, m.author_id AS authorId,
           m.deleted_at_ms IS NULL AS active, c.archived_at_ms IS NULL AND c.deleted_at_ms IS NULL AS writable
         FROM message_merges g
         JOIN messages m ON m.id = g.destination_message_id
         JOIN conversations c ON c.id = m.conversation_id
         WHERE g.id = ?`,
        [mergeId],
      );
      if (!merge) throw new MergeNotFoundError(mergeId);
      const { conversationId, destinationMessageId } = merge;
      // An archived or deleted conversation refuses the undo, and so does a combined message by
      // another author, with the same error.
      if (!merge.writable || merge.authorId !== ctx.localUserId) {
        throw new MergeConversationUnavailableError(conversationId);
      }
      // Must be read before the rows are deleted below, since the result still names the sources.
      const sourceMessageIds = (await readMergeSources(driver, mergeId)).map((source) => source.messageId);
      // Once the combined message is gone there is no text left to protect, so the check on the
      // originals is skipped along with the deletion.
      if (merge.active) {
        const repository = messages.within(ctx);
        const combined = await repository.getMessage(destinationMessageId);
        if (combined?.merge?.originalsGone) throw new MergeSourcesInvalidError("deleted");
        await clearEditSessionsForMessage(driver, destinationMessageId);
        await repository.softDeleteMessage(destinationMessageId);
      }
      // The source rows refer to the merge by its id, so they go before it.
      await driver.runAsync("DELETE FROM message_merge_sources WHERE merge_id = ?", [mergeId]);
      await driver.runAsync("DELETE FROM message_merges WHERE id = ?", [mergeId]);
      ctx.emit({ type: "merge.removed", conversationId, mergeId, destinationMessageId });
      return { mergeId, conversationId, destinationMessageId, sourceMessageIds };
    });
}
