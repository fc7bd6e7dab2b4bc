import type { ConversationRowVM } from "@/repositories/client";

/** A row of the home list, named after its id. */
export function conversationRow(id: string, more: Partial<ConversationRowVM> = {}): ConversationRowVM {
  const plain = { avatarUri: null, pinned: false, archived: false, timestamp: 0 };
  return { id, title: id, preview: "text", previewKind: "message", ...plain, ...more };
}
