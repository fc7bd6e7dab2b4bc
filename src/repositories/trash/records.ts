import type { Asset } from "../assets/records";
import type { ConversationRowVM } from "../conversations/types";
import type { ConversationIdsInput } from "../selection/records";

export interface TrashedConversation
  extends Pick<ConversationRowVM, "id" | "title" | "archived" | "preview" | "previewKind" | "previewMedia"> {
  deletedAt: number;
  purgeAt: number;
  /** Live messages only. */
  messageCount: number;
}

export interface TrashRestoreResult {
  restoredConversationIds: string[];
  notInTrashConversationIds: string[];
}

export interface PurgeInput extends ConversationIdsInput {
  /** Attachments to keep although no row uses them: the database doesn't know what waits in an unsent message. */
  inUseElsewhere?: readonly string[];
}

export interface TrashPurgeResult {
  purgedConversationIds: string[];
  skippedConversationIds: string[];
  /** Attachments that nothing uses any more. They are collected; their files are still to be deleted. */
  releasedAssets: Asset[];
}
