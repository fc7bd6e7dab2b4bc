/**
 * Tells callers through a field which conversation wasn't found.
 */
export class ConversationNotFoundError extends Error {
  override readonly name = "ConversationNotFoundError";

  constructor(readonly conversationId: string) {
    super("conversation not found");
  }
}
