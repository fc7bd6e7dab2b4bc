import { createAssetRepository } from "./assets/repository";
import { type RepositoryContext, shared } from "./context";
import { createConversationListRepository } from "./conversations/conversationList";
import { createConversationRepository } from "./conversations/conversationRepository";
import { createConversationEventRepository } from "./conversations/eventLog";
import { createDeleteMessage } from "./messages/deleteMessage";
import { createEditMessage } from "./messages/editMessage";
import { createMessageRepository } from "./messages/messageRepository";
import { createSendMessage } from "./messages/sendMessage";
import { createRelationRepository } from "./relations/relationRepository";
import { createThoughtFlowRepository } from "./relations/thoughtFlows";
import { createUndoMessageRelation } from "./relations/undoMessageRelation";
import { createConversationNavigationRepository } from "./timeline/navigation";
import { createTimelineProjectionRepository } from "./timeline/projection";
import { createDraftRepository } from "./unsent/composeDrafts";
import { createEditSessionRepository } from "./unsent/editSessions";
import { createFocusDraftRepository } from "./unsent/focusDrafts";

/** The repositories and commands of the database object, all on one context. */
export function createMembers(ctx: RepositoryContext) {
  const conversations = shared(ctx, createConversationRepository);
  const messages = shared(ctx, createMessageRepository);
  const drafts = shared(ctx, createDraftRepository);
  return {
    conversations,
    conversationList: createConversationListRepository(ctx),
    messages,
    timeline: createTimelineProjectionRepository(ctx),
    flows: createThoughtFlowRepository(ctx),
    drafts,
    editSessions: createEditSessionRepository(ctx),
    focusDrafts: createFocusDraftRepository(ctx),
    relations: createRelationRepository(ctx),
    sendMessage: createSendMessage(ctx, messages, drafts),
    editMessage: createEditMessage(ctx, messages),
    deleteMessage: createDeleteMessage(ctx, messages),
    undoMessageRelation: createUndoMessageRelation(ctx),
    assets: createAssetRepository(ctx),
    conversationEvents: createConversationEventRepository(ctx),
    navigation: createConversationNavigationRepository(ctx),
  };
}
