import type { MessageWithRelation } from "../records/types";

export type MoveIneligibleReason = "not_found" | "source_archived" | "group_too_large" | "edit_in_progress";

/** `groupSize` of a group that is too large is the size found when the walk stopped. */
export type MoveEligibility = { messageId: string; groupSize: number } & (
  | { eligible: true; conversationId: string }
  | { eligible: false; reason: MoveIneligibleReason }
);

export interface MoveInput {
  messageId: string;
  destinationConversationId: string;
}

export interface MoveResult {
  message: MessageWithRelation;
  fromConversationId: string;
  toConversationId: string;
  /** The whole connected group, in time order. */
  movedMessageIds: string[];
}
