import type { ConversationAvatar } from "../decoration/records";
import type { MediaPreview } from "../records/types";

export interface CreateConversationInput {
  id?: string;
  title?: string | null;
  createdAt?: number;
}

export interface ListConversationsOptions {
  includeArchived?: boolean;
}

/** A row of the home list. */
export interface ConversationRowVM {
  id: string;
  title: string | null;
  avatarUri: null;
  avatar?: ConversationAvatar;
  pinned: boolean;
  archived: boolean;
  duplicated?: true;
  preview: string | null;
  previewKind: "draft" | "message" | "empty";
  /** The time of what the preview shows; without one, the last activity. */
  timestamp: number;
  previewMedia?: Pick<MediaPreview, "kind" | "count" | "name">;
}

export type ConversationEventKind =
  | "conversation_renamed"
  | "message_pinned"
  | "message_unpinned"
  | "message_favorited"
  | "message_unfavorited";

/** A change that the timeline shows between the messages. */
export interface ConversationEvent {
  id: string;
  conversationId: string;
  kind: ConversationEventKind;
  createdAt: number;
  messageId: string | null;
  /** The new title of a rename. */
  title: string | null;
  /** The start of a pinned or favourite message, as it read at that time. */
  excerpt: string | null;
}
