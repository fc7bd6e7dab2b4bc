// The door through which the page reaches the data. Nothing exported here may bring SQL with it.
export { collectOrphanAssets, ORPHAN_GRACE_MS, type OrphanCollection } from "./assets/collection";
export type * from "./assets/records";
export type { AssetRepository } from "./assets/repository";
export type { ConversationListRepository } from "./conversations/conversationList";
export type { ConversationRepository } from "./conversations/conversationRepository";
export type { ConversationEventRepository } from "./conversations/eventLog";
export type * from "./conversations/types";
export type * from "./decoration/records";
export type { PlanFeatures } from "./decoration/repository";
export type { DraftRepository } from "./drafts/drafts";
export type { EditSessionRepository } from "./drafts/editSessions";
export type { FocusDraftRepository } from "./drafts/focusDrafts";
export type * from "./drafts/types";
export * from "./errors";
export type { MessageRepository } from "./messages/messageRepository";
export type * from "./messages/types";
export type * from "./records/types";
