/*
 * Builds the object through which the app reaches its repositories and commands, and wires them
 * together. Repositories that commands depend on are created first and handed in as arguments, so
 * a command calls them directly and not through the returned object. Wrapping that object, as
 * `withListFirst` does with one of this shape, therefore leaves the calls between members alone.
 * Such a wrapper rebuilds the object from its own entries and calls functions without their
 * `this`, so a member should be a function or a plain object of functions.
 */
import { createActivityRepository } from "./activity/repository";
import { createAssetRepository } from "./assets/repository";
import { createReplaceMessageAsset, createUndoReplaceMessageAsset } from "./assets/swap";
import { type RepositoryContext, shared } from "./context";
import { createConversationListRepository } from "./conversations/conversationList";
import { createConversationRepository } from "./conversations/conversationRepository";
import { createConversationEventRepository } from "./conversations/eventLog";
import { createPlanFeatures } from "./decoration/repository";
import { createDuplicateConversation } from "./duplicate/command";
import {
  createDeriveAssetExcerpt,
  createDeriveExcerpt,
  createMarkExcerpt,
  createMoveExcerpt,
} from "./excerpts/commands";
import { createAssetTextMarkRepository } from "./marks/assetTextMarks";
import { createMessageMarkRepository } from "./marks/messageMarks";
import { createMergeMessages, createUndoMerge } from "./merges/commands";
import { createMergeRepository } from "./merges/repository";
import { createDeleteMessage } from "./messages/deleteMessage";
import { createEditMessage } from "./messages/editMessage";
import { createGuideRepository } from "./messages/guide";
import { createMessageRepository } from "./messages/messageRepository";
import { createSendMessage } from "./messages/sendMessage";
import { createStartConversation } from "./messages/startConversation";
import { createGetMoveEligibility, createMoveMessage, createMoveMessages } from "./move/commands";
import { createUndoMove } from "./move/undo";
import { createRelationRepository } from "./relations/relationRepository";
import { createThoughtFlowRepository } from "./relations/thoughtFlows";
import { createUndoMessageRelation } from "./relations/undoMessageRelation";
import { createSearchRepository } from "./search/repository";
import { createDeleteConversations, createDeleteMessages } from "./selection/bulkDelete";
import { createSelectionRepository } from "./selection/repository";
import { createConversationNavigationRepository } from "./timeline/navigation";
import { createTimelineProjectionRepository } from "./timeline/projection";
import {
  createPurgeConversations,
  createPurgeExpiredConversations,
  createRestoreConversations,
} from "./trash/commands";
import { createTrashRepository } from "./trash/repository";
import { createUnindexTrash } from "./trash/unindex";
import { createDraftRepository } from "./unsent/composeDrafts";
import { createEditSessionRepository } from "./unsent/editSessions";
import { createFocusDraftRepository } from "./unsent/focusDrafts";

/** The size of the database's file, with the pages that still wait in its log. */
async function readDatabaseBytes({ driver }: RepositoryContext): Promise<number> {
  const size = await driver.getFirstAsync<{ bytes: number }>(
    "SELECT page_count * page_size AS bytes FROM pragma_page_count, pragma_page_size",
  );
  // A missing row is reported as 0 bytes, so callers get a number in either case.
  return size?.bytes ?? 0;
}

/** The repositories and commands of the database object, all on one context. */
export function createMembers(ctx: RepositoryContext) {
  // `shared` gives a repository that works on this context and can also be rebound with `within`.
  // A command that has opened a transaction uses `messages.within(ctx)`, so that the repository's
  // writes belong to that transaction and are undone with it. Passing a plain repository instead
  // would lose that.
  const conversations = shared(ctx, createConversationRepository);
  const messages = shared(ctx, createMessageRepository);
  const drafts = shared(ctx, createDraftRepository);
  // Created once and handed to two commands, the deletion of conversations and the purge of
  // expired ones, so both work with the same instance.
  const unindexTrash = createUnindexTrash(ctx);
  return {
    conversations,
    conversationList: createConversationListRepository(ctx),
    messages,
    activity: createActivityRepository(ctx),
    timeline: createTimelineProjectionRepository(ctx),
    flows: createThoughtFlowRepository(ctx),
    selection: createSelectionRepository(ctx),
    deleteMessages: createDeleteMessages(ctx),
    deleteConversations: createDeleteConversations(ctx, unindexTrash),
    trash: createTrashRepository(ctx),
    restoreConversations: createRestoreConversations(ctx),
    purgeConversations: createPurgeConversations(ctx),
    purgeExpiredConversations: createPurgeExpiredConversations(ctx, unindexTrash),
    drafts,
    editSessions: createEditSessionRepository(ctx),
    focusDrafts: createFocusDraftRepository(ctx),
    relations: createRelationRepository(ctx),
    search: createSearchRepository(ctx),
    sendMessage: createSendMessage(ctx, messages, drafts),
    startConversation: createStartConversation(ctx, conversations, messages, drafts),
    editMessage: createEditMessage(ctx, messages),
    replaceMessageAsset: createReplaceMessageAsset(ctx),
    undoReplaceMessageAsset: createUndoReplaceMessageAsset(ctx),
    deleteMessage: createDeleteMessage(ctx, messages),
    moveMessage: createMoveMessage(ctx, messages),
    moveMessages: createMoveMessages(ctx),
    undoMove: createUndoMove(ctx),
    duplicateConversation: createDuplicateConversation(ctx, conversations),
    deriveExcerpt: createDeriveExcerpt(ctx, messages, conversations),
    moveExcerpt: createMoveExcerpt(ctx, messages, conversations),
    markExcerpt: createMarkExcerpt(ctx),
    getMoveEligibility: createGetMoveEligibility(ctx),
    mergeMessages: createMergeMessages(ctx, messages),
    undoMerge: createUndoMerge(ctx, messages),
    undoMessageRelation: createUndoMessageRelation(ctx),
    merges: createMergeRepository(ctx),
    marks: createMessageMarkRepository(ctx),
    assets: createAssetRepository(ctx),
    plan: createPlanFeatures(ctx),
    assetTextMarks: createAssetTextMarkRepository(ctx),
    deriveAssetExcerpt: createDeriveAssetExcerpt(ctx, messages, conversations),
    conversationEvents: createConversationEventRepository(ctx),
    guide: createGuideRepository(ctx, messages),
    navigation: createConversationNavigationRepository(ctx),
    // Stays a function so that the size is queried at each call; a value read while the members
    // are built would be out of date after the next writes.
    databaseBytes: () => readDatabaseBytes(ctx),
  };
}
