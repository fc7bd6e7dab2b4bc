// These errors cross from the data worker to the page, where they are rebuilt from their `name` and their
// own fields: each class is exported under exactly its name and holds plain values only.
import { MAX_MESSAGE_LENGTH, MAX_MOVE_GROUP } from "./limits";

/**
 * None of these reasons reaches the error's message, so code that tells the cases apart has to
 * read the field.
 */
export type RelationUndoUnavailableReason = "message_unavailable" | "read_only" | "relation_changed";
export type MoveDestinationUnavailableReason = "same_conversation" | "not_found" | "deleted" | "archived";
/**
 * The first two concern the number of sources; the others can be tied to one message, which the
 * error names in its optional messageId.
 */
export type MergeSourcesInvalidReason =
  "too_few" | "too_many" | "duplicate" | "not_found" | "deleted" | "other_conversation" | "already_merged";
export type SelectionInvalidReason = "empty" | "too_many" | "invalid_selection" | "conversation_unavailable";
/**
 * The reason is set into the middle of the message, as in "excerpt source unavailable", so a new
 * one changes that wording too.
 */
export type ExcerptUnavailableReason = "source" | "not_author" | "archived" | "editing" | "destination";

/**
 * Has no fields of its own, so its name alone tells the page what happened.
 */
export class EmptyMessageError extends Error {
  /**
   * The name is a literal, so it has to be changed together with the class. It also fits the
   * pattern in safeErrorName, which is why a log line can show it while the message is left out.
   */
  override readonly name = "EmptyMessageError";
  constructor() {
    super("message text is empty");
  }
}

export class MessageTooLongError extends Error {
  override readonly name = "MessageTooLongError";
  /**
   * Only the length is kept, never the text itself. The readonly on the parameter is what makes it
   * an own field; a plain parameter would be gone once the constructor returns.
   */
  constructor(readonly length: number) {
    super(`message text is ${length} characters; the limit is ${MAX_MESSAGE_LENGTH}`);
  }
}

export class MessageNotFoundError extends Error {
  override readonly name = "MessageNotFoundError";
  constructor(readonly messageId: string) {
    // The id is left out of the message and is found only in the field.
    super("message not found");
  }
}

export class ReplyTargetUnavailableError extends Error {
  override readonly name = "ReplyTargetUnavailableError";
  constructor(readonly targetMessageId: string) {
    super("reply target unavailable");
  }
}

export class ContinuationTargetUnavailableError extends Error {
  override readonly name = "ContinuationTargetUnavailableError";
  constructor(readonly targetMessageId: string) {
    super("continuation target unavailable");
  }
}

/**
 * Names neither of the two targets, since it carries no fields.
 */
export class ConflictingRelationContextError extends Error {
  override readonly name = "ConflictingRelationContextError";
  constructor() {
    super("a message is either a reply or a continuation, not both");
  }
}

export class RelationUndoUnavailableError extends Error {
  override readonly name = "RelationUndoUnavailableError";
  constructor(readonly reason: RelationUndoUnavailableReason) {
    super("relation undo unavailable");
  }
}

export class MoveDestinationUnavailableError extends Error {
  override readonly name = "MoveDestinationUnavailableError";
  constructor(
    readonly destinationConversationId: string,
    readonly reason: MoveDestinationUnavailableReason,
  ) {
    // Here the reason is part of the message, but the destination's id is only in the field.
    super(`move destination unavailable: ${reason}`);
  }
}

export class MoveSourceUnavailableError extends Error {
  override readonly name = "MoveSourceUnavailableError";
  constructor(
    readonly messageId: string,
    readonly reason: "archived",
  ) {
    super(`move source unavailable: ${reason}`);
  }
}

export class MoveEditInProgressError extends Error {
  override readonly name = "MoveEditInProgressError";
  constructor(readonly messageId: string) {
    super("move blocked by an edit in progress");
  }
}

export class MoveGroupTooLargeError extends Error {
  override readonly name = "MoveGroupTooLargeError";
  /**
   * messageId names a single message, while groupSize counts the whole connected group.
   */
  constructor(
    readonly messageId: string,
    readonly groupSize: number,
    readonly limit: number = MAX_MOVE_GROUP,
  ) {
    super(`connected group too large to move (${groupSize} > ${limit})`);
  }
}

export class MergeSourcesInvalidError extends Error {
  override readonly name = "MergeSourcesInvalidError";
  constructor(
    readonly reason: MergeSourcesInvalidReason,
    readonly messageId: string | null = null,
  ) {
    super(`merge sources invalid: ${reason}`);
  }
}

export class MergeConversationUnavailableError extends Error {
  override readonly name = "MergeConversationUnavailableError";
  constructor(readonly conversationId: string) {
    super("merge conversation unavailable");
  }
}

export class MergeNotFoundError extends Error {
  override readonly name = "MergeNotFoundError";
  constructor(readonly mergeId: string) {
    super("merge not found");
  }
}

export class SelectionInvalidError extends Error {
  override readonly name = "SelectionInvalidError";
  constructor(
    readonly reason: SelectionInvalidReason,
    readonly id: string | null = null,
  ) {
    super(`selection invalid: ${reason}`);
  }
}

export class ExcerptStaleError extends Error {
  override readonly name = "ExcerptStaleError";
  constructor(readonly messageId: string) {
    super("excerpt does not match the message");
  }
}

export class ExcerptWouldEmptyMessageError extends Error {
  override readonly name = "ExcerptWouldEmptyMessageError";
  constructor(readonly messageId: string) {
    super("moving the excerpt would empty the message");
  }
}

export class ExcerptUnavailableError extends Error {
  override readonly name = "ExcerptUnavailableError";
  constructor(readonly reason: ExcerptUnavailableReason) {
    super(`excerpt ${reason} unavailable`);
  }
}

export class InvalidAssetError extends Error {
  override readonly name = "InvalidAssetError";
  /**
   * Tells which part was refused but doesn't carry the refused value.
   */
  constructor(readonly reason: "storage_key" | "metadata") {
    super(`invalid asset: ${reason}`);
  }
}

export class AssetNotFoundError extends Error {
  override readonly name = "AssetNotFoundError";
  constructor(readonly assetId: string) {
    // Unlike the message and merge counterparts, this one repeats the id in its text.
    super(`asset not found: ${assetId}`);
  }
}

export class InvalidAssetAttachmentError extends Error {
  override readonly name = "InvalidAssetAttachmentError";
  constructor() {
    super("invalid asset attachment");
  }
}

export class InvalidAssetTextMarkError extends Error {
  override readonly name = "InvalidAssetTextMarkError";
  constructor() {
    super("invalid asset text mark");
  }
}
