import { type MessageViewModel, toMessageViewModel } from "@/message/messageViewModel";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";

/** Null: the message is missing, deleted or unreadable. */
export type FocusPreview = MessageViewModel | "loading" | null;

const REREAD_AFTER = new Set(["message.updated", "message.moved", "message.deleted", "relation.removed"]);

/** The message that a focus header previews, followed through its edits, moves and deletion. */
export function useFocusPreview(messageId: string): FocusPreview {
  const db = useDatabase();
  const { value, failed } = useLiveQuery({
    key: messageId,
    async read() {
      const found = await db.messages.getMessage(messageId);
      return found?.deletedAt === null ? toMessageViewModel(found, db.localUserId) : null;
    },
    // Of any message: a combined one also shows the photos of its sources.
    rereadOn: ({ type }) => REREAD_AFTER.has(type),
  });
  if (failed) return null;
  return value === undefined ? "loading" : value;
}
