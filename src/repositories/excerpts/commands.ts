/*
 * Takes a stretch of a message or an attached document and posts it as a message of its own, or
 * highlights it in place. Each command runs in one transaction, so a refusal at any step undoes
 * the steps before it. Commands on a message start with `readSource`, which compares the caller's
 * excerpt with the current text. The other repositories are bound to the transaction through
 * `within(ctx)`, so that their writes belong to it.
 */
import type { SqlDriver } from "@/database";
import {
  ExcerptStaleError,
  ExcerptUnavailableError,
  ExcerptWouldEmptyMessageError,
  isRangeMarked,
  marksWithoutExcerpt,
  normalizeMessageText,
  type TextMark,
  textWithoutExcerpt,
  toggleMark,
} from "@/domain";
import { assertLiveAsset } from "../assets/rows";
import { type RepositoryContext, type Shared, withTransaction } from "../context";
import type { ConversationRepository } from "../conversations/conversationRepository";
import { readLiveMessage } from "../messages/liveMessage";
import type { MessageRepository } from "../messages/messageRepository";
import { requiredText as excerptText } from "../messages/requiredText";
import { readMessageTextMarks, replaceMessageTextMarks } from "../messages/textMarks";
import { editingMember } from "../move/group";
import type { Conversation } from "../records/types";
import { isRangeOf } from "./range";
import type {
  AssetExcerptResult,
  DeriveAssetExcerptInput,
  DeriveExcerptInput,
  ExcerptResult,
  MessageExcerpt,
  MoveExcerptInput,
} from "./records";

/**
 * Returns the live message with its text known to be present. A missing message and one without
 * text are refused alike, as an unavailable source.
 */
async function readSource(driver: SqlDriver, { messageId, start, end, excerpt }: MessageExcerpt) {
  const message = await readLiveMessage(driver, messageId);
  if (!message?.text) throw new ExcerptUnavailableError("source");
  const { text } = message;
  // The range is checked first because `slice` accepts nearly anything: on a text of 14
  // characters, 8 to 99 gives the same words as 8 to 14. Comparing the words then catches a text
  // that has changed since the caller selected them.
  if (!isRangeOf(text, { start, end }) || text.slice(start, end) !== excerpt) {
    throw new ExcerptStaleError(messageId);
  }
  return { ...message, text };
}

/** Saving the open edit would silently take back what the command changes. */
async function assertNotUnderEdit(driver: SqlDriver, messageId: string): Promise<void> {
  if (await editingMember(driver, [messageId])) throw new ExcerptUnavailableError("editing");
}

/**
 * The reader works on a list of ids and returns a map; a message without an entry counts as having
 * no marks.
 */
async function marksOf(driver: SqlDriver, messageId: string): Promise<TextMark[]> {
  return (await readMessageTextMarks(driver, [messageId])).get(messageId) ?? [];
}

/**
 * The new message belongs to the local user, whoever wrote the words it quotes.
 */
async function post(
  ctx: RepositoryContext,
  messages: Shared<MessageRepository>,
  conversation: Conversation,
  text: string,
): Promise<AssetExcerptResult> {
  const input = { conversationId: conversation.id, authorId: ctx.localUserId, text };
  return { conversation, message: await messages.within(ctx).createMessage(input) };
}

/** Starts a new conversation with an excerpt; its message stays as it is. */
export function createDeriveExcerpt(
  ctx: RepositoryContext,
  messages: Shared<MessageRepository>,
  conversations: Shared<ConversationRepository>,
) {
  return (input: DeriveExcerptInput): Promise<ExcerptResult> =>
    withTransaction(ctx, async (ctx) => {
      // Called for its checks alone. The source isn't changed, so its author, its archived state
      // and an open edit don't matter here.
      await readSource(ctx.driver, input);
      const text = excerptText(input.excerpt);
      const conversation = await conversations.within(ctx).createConversation({ title: input.title });
      const posted = await post(ctx, messages, conversation, text);
      return { ...posted, source: await messages.within(ctx).getMessage(input.messageId) };
    });
}

/** Starts a new conversation with a stretch of an attached document. */
export function createDeriveAssetExcerpt(
  ctx: RepositoryContext,
  messages: Shared<MessageRepository>,
  conversations: Shared<ConversationRepository>,
) {
  return ({ assetId, excerpt, title }: DeriveAssetExcerptInput): Promise<AssetExcerptResult> =>
    withTransaction(ctx, async (ctx) => {
      await assertLiveAsset(ctx.driver, assetId);
      const text = excerptText(excerpt);
      return post(ctx, messages, await conversations.within(ctx).createConversation({ title }), text);
    });
}

/**
 * The title is used only for a new conversation. An existing destination keeps its own and must
 * not be archived.
 */
async function destinationOf(
  conversations: ConversationRepository,
  { destinationConversationId, title }: MoveExcerptInput,
): Promise<Conversation> {
  if (destinationConversationId === null) return conversations.createConversation({ title });
  const destination = await conversations.getConversation(destinationConversationId);
  if (!destination || destination.archivedAt !== null) throw new ExcerptUnavailableError("destination");
  return destination;
}

/** Cuts an excerpt out of its message and posts it in a new or an existing conversation. */
export function createMoveExcerpt(
  ctx: RepositoryContext,
  messages: Shared<MessageRepository>,
  conversations: Shared<ConversationRepository>,
) {
  return (input: MoveExcerptInput): Promise<ExcerptResult> =>
    withTransaction(ctx, async (ctx) => {
      const { driver } = ctx;
      const { messageId } = input;
      const source = await readSource(driver, input);
      if (source.authorId !== ctx.localUserId) throw new ExcerptUnavailableError("not_author");
      if (source.archived) throw new ExcerptUnavailableError("archived");
      const text = excerptText(input.excerpt);
      const remaining = normalizeMessageText(textWithoutExcerpt(source.text, input.start, input.end));
      if (remaining === null) throw new ExcerptWouldEmptyMessageError(messageId);
      await assertNotUnderEdit(driver, messageId);
      // Creating the conversation before the source is changed puts its event ahead of the update.
      const conversation = await destinationOf(conversations.within(ctx), input);

      // Marks and range both refer to the old text, so the shift is computed before that text is
      // replaced. A mark at 8-14 comes out at 4-10 in the example above.
      const marks = marksWithoutExcerpt(source.text, await marksOf(driver, messageId), input);
      await messages.within(ctx).updateMessageText(messageId, remaining);
      // The shifted offsets fit only the shortened text, which is why `remaining` goes along and
      // not `source.text`.
      await replaceMessageTextMarks(driver, messageId, marks, remaining);
      const posted = await post(ctx, messages, conversation, text);
      // Read again after both writes, so the caller gets the new text together with the shifted
      // marks.
      return { ...posted, source: await messages.within(ctx).getMessage(messageId) };
    });
}

/** Toggles the highlight over an excerpt, whoever wrote it. The message doesn't count as edited. */
export function createMarkExcerpt(ctx: RepositoryContext) {
  return (input: MessageExcerpt): Promise<{ marked: boolean }> =>
    withTransaction(ctx, async ({ driver, emit }) => {
      const { messageId } = input;
      const { text, archived, conversationId } = await readSource(driver, input);
      if (archived) throw new ExcerptUnavailableError("archived");
      await assertNotUnderEdit(driver, messageId);
      // A range that is only partly highlighted gets filled; one that is highlighted throughout
      // gets cleared.
      const marks = toggleMark(await marksOf(driver, messageId), input, "highlight", text);
      // Only the marks are written. Going through `updateMessageText`, as a move does, is for
      // changes of the text itself.
      await replaceMessageTextMarks(driver, messageId, marks, text);
      // Replacing marks emits nothing, so the command has to announce the change.
      emit({ type: "message.updated", conversationId, messageId });
      // Taken from the new marks, so it tells the state after the toggle: true when the highlight
      // was just set.
      return { marked: isRangeMarked(marks, input, "highlight") };
    });
}
