let pending: { conversationId: string; messageId: string } | null = null;

/** Has the conversation's screen go to the message when it is on top again. */
export function setPendingJump(conversationId: string, messageId: string): void {
  pending = { conversationId, messageId };
}

/** The message to go to, once. A jump for another conversation stays. */
export function takePendingJump(conversationId: string): string | undefined {
  if (pending?.conversationId !== conversationId) return undefined;
  const { messageId } = pending;
  pending = null;
  return messageId;
}
