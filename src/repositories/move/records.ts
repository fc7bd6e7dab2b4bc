import type { MessageWithRelation } from "../records/types";

export type MoveIneligibleReason = "not_found" | "source_archived" | "group_too_large" | "edit_in_progress";

/** `groupSize` counts the messages that aren't deleted; in a group that is too large, only up to where counting stopped. */
export type MoveEligibility = { messageId: string; groupSize: number } & (
  | { eligible: true; conversationId: string }
  | { eligible: false; reason: MoveIneligibleReason }
);

export interface MoveInput {
  messageId: string;
  destinationConversationId: string;
}

export interface MoveMessagesInput {
  /** All of one conversation. */
  messageIds: readonly string[];
  destinationConversationId: string;
}

export interface MessageTimes {
  messageId: string;
  createdAt: number;
  updatedAt: number;
}

/** What a move changed, as it was before: its undo puts that back. */
export interface MoveOrigin {
  fromConversationId: string;
  toConversationId: string;
  messages: MessageTimes[];
  /** The last activity of the conversation that they went to. */
  lastActivityAt: number;
}

export interface MovedMessages {
  /** The whole connected groups, deleted messages included, in their new order. */
  movedMessageIds: string[];
  /** The number of those that aren't deleted. */
  liveCount: number;
  origin: MoveOrigin;
}

export interface MoveResult extends MovedMessages {
  message: MessageWithRelation;
}
