/*
 * Defines what goes in and out of the selection code: the inputs and results of the bulk
 * deletions, and the advice on a selection. An available action holds an input in the shape its
 * command takes, so a caller can pass it on unchanged. Refusals are data here, with a reason and,
 * where one entry is to blame, its id.
 */
import type { MergeSourcesInvalidReason, SelectionInvalidReason } from "@/domain";

export type MessageInvalidReason = "not_found" | "other_conversation" | "deleted";
export type MergeRefusalReason = MergeSourcesInvalidReason | "empty" | "conversation_unavailable";

/** An available action carries the input that its command accepts; a refused one says why. */
export type SelectionAction<Input, Refusal> =
  { available: true; input: Input } | ({ available: false } & Refusal);

export interface MessageRefusal<Reason> {
  reason: Reason;
  /** The entry concerned, when the refusal is about one. */
  messageId: string | null;
}

export interface DeleteMessagesInput {
  conversationId: string;
  messageIds: readonly string[];
}

/**
 * The two id lists share no id and together cover the distinct ids of the request.
 */
export interface DeleteMessagesResult {
  conversationId: string;
  deletedMessageIds: string[];
  alreadyDeletedMessageIds: string[];
  deactivatedMerges: { mergeId: string; destinationMessageId: string }[];
}

export interface ConversationIdsInput {
  conversationIds: readonly string[];
}

export interface DeleteConversationsResult {
  deletedConversationIds: string[];
  alreadyDeletedConversationIds: string[];
}

export interface MessageSelection {
  scope: "messages";
  conversationId: string;
  /** The live messages of the conversation among the selected ones, in time order. */
  messageIds: string[];
  /**
   * One entry for each distinct id, in the order selected, unlike messageIds; empty if the
   * selection is too large.
   */
  entries: { messageId: string; invalidReason: MessageInvalidReason | null; mergeSelectable: boolean }[];
  actions: {
    delete: SelectionAction<DeleteMessagesInput, MessageRefusal<SelectionInvalidReason>>;
    merge: SelectionAction<
      { conversationId: string; sourceMessageIds: string[] },
      MessageRefusal<MergeRefusalReason>
    >;
  };
}

export interface ConversationSelection {
  scope: "conversations";
  conversationIds: string[];
  /**
   * For an id that isn't found, archived is false for want of a row.
   */
  entries: { conversationId: string; invalidReason: "not_found" | "deleted" | null; archived: boolean }[];
  actions: {
    delete: SelectionAction<
      ConversationIdsInput,
      { reason: "empty" | "too_many" | "invalid_selection"; conversationId: string | null }
    >;
  };
}
