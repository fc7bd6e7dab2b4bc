import { indexFocusDrafts, reassignSearchDocumentConversation } from "@/database";
import type { RepositoryContext } from "../context";
import { LIST, toList } from "../sqlList";
import { hasLinkOutside } from "./group";
import type { MessageTimes } from "./records";

/**
 * Puts a connected group into another conversation, at these times and with its unsent replies. Runs inside
 * the caller's transaction.
 */
export async function relocate(
  { driver, emit }: RepositoryContext,
  arrivals: readonly MessageTimes[],
  from: string,
  to: string,
): Promise<void> {
  const group = arrivals.map(({ messageId }) => messageId);
  const list = toList(group);
  // Messages in the scope pass the triggers that keep links inside one conversation.
  await driver.runAsync("INSERT INTO connected_move_scope (message_id) SELECT value FROM json_each(?)", [
    list,
  ]);
  for (const { messageId, createdAt, updatedAt } of arrivals) {
    await driver.runAsync(
      "UPDATE messages SET conversation_id = ?, created_at_ms = ?, updated_at_ms = ? WHERE id = ?",
      [to, createdAt, updatedAt, messageId],
    );
    await driver.runAsync("UPDATE message_flow_index SET created_at_ms = ? WHERE message_id = ?", [
      createdAt,
      messageId,
    ]);
    await reassignSearchDocumentConversation(driver, {
      entityType: "message_text",
      entityId: messageId,
      conversationId: to,
      updatedAt,
    });
  }
  await driver.runAsync(`DELETE FROM connected_move_scope WHERE message_id IN ${LIST}`, [list]);
  if (await hasLinkOutside(driver, group, to))
    throw new Error("connected move left a link across conversations");

  // An unsent reply left behind would be out of reach, and erased with the old conversation.
  await driver.runAsync(
    `UPDATE OR REPLACE focus_drafts SET conversation_id = ?2
     WHERE conversation_id = ?3 AND origin_message_id IN ${LIST}`,
    [list, to, from],
  );
  await indexFocusDrafts(driver, group);
  const route = { fromConversationId: from, toConversationId: to };
  for (const messageId of group) emit({ type: "message.moved", conversationId: to, messageId, ...route });
}
