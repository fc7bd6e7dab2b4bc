/*
 * Copies a conversation inside the database with `INSERT … SELECT` statements, so no row passes
 * through JavaScript. The statements share two parameters: `?1` is the conversation to copy and
 * `?2` a random prefix for the ids. Since ids and the references to them get the same prefix, the
 * copied rows point at each other. `copyBare` runs the list in order within one transaction.
 */
import type { SqlDriver } from "@/database";

/**
 * This keeps finding only the originals while the copy grows, because copied messages belong to
 * the prefixed conversation id.
 */
const ITS_MESSAGES = "(SELECT id FROM messages WHERE conversation_id = ?1)";
const ITS_DOCUMENTS = "(SELECT id FROM search_documents WHERE conversation_id = ?1 AND message_id <> '')";

/** The rows of a conversation's messages, each under its old id behind a new beginning. */
const STATEMENTS = [
  `INSERT INTO conversations (id, created_at_ms, updated_at_ms, last_activity_at_ms)
   SELECT ?2 || id, created_at_ms, updated_at_ms, last_activity_at_ms FROM conversations WHERE id = ?1`,
  `INSERT INTO messages SELECT ?2 || id, ?2 || conversation_id, author_id, text, created_at_ms, updated_at_ms,
     edited_at_ms, deleted_at_ms FROM messages WHERE conversation_id = ?1`,
  `INSERT INTO message_relations SELECT ?2 || id, ?2 || source_message_id, ?2 || target_message_id, relation_type,
     metadata_json, created_at_ms FROM message_relations WHERE source_message_id IN ${ITS_MESSAGES} ORDER BY rowid`,
  `INSERT INTO message_merges SELECT ?2 || id, ?2 || destination_message_id, mode, created_at_ms
   FROM message_merges WHERE destination_message_id IN ${ITS_MESSAGES}`,
  `INSERT INTO message_merge_sources SELECT ?2 || merge_id, ?2 || source_message_id, position
   FROM message_merge_sources WHERE source_message_id IN ${ITS_MESSAGES}`,
  `INSERT INTO message_marks SELECT ?2 || message_id, kind, marked_at_ms
   FROM message_marks WHERE message_id IN ${ITS_MESSAGES}`,
  `INSERT INTO message_text_marks SELECT ?2 || message_id, mark_type, start_utf16, end_utf16
   FROM message_text_marks WHERE message_id IN ${ITS_MESSAGES}`,
  `INSERT INTO search_documents SELECT ?2 || id, entity_type, ?2 || entity_id, ?2 || message_id,
     ?2 || conversation_id, text, updated_at_ms FROM search_documents WHERE id IN ${ITS_DOCUMENTS}`,
  `INSERT INTO search_fts (rowid, document_id, conversation_id, message_id, entity_type, text)
   SELECT rowid, id, conversation_id, message_id, entity_type, text
   FROM search_documents WHERE conversation_id = ?2 || ?1`,
  `INSERT INTO search_marks SELECT mark, ?2 || document_id FROM search_marks WHERE document_id IN ${ITS_DOCUMENTS}`,
];

/** The least that a copy of a conversation must write, in one transaction. */
export async function copyBare(driver: SqlDriver, conversationId: string): Promise<void> {
  // One prefix must serve the whole run: with prefix "p", message "m1" becomes "pm1" and its marks
  // name "pm1" too. A new prefix for each call keeps repeated copies apart.
  const params = [conversationId, crypto.randomUUID()];
  // SQLite refuses a `BEGIN` inside an open transaction, so the caller must not hold one on this
  // driver.
  await driver.runAsync("BEGIN");
  // The order counts: the full-text rows are read from the search documents that the statement
  // before them has just copied, and take over their rowids.
  for (const sql of STATEMENTS) await driver.runAsync(sql, params);
  await driver.runAsync("COMMIT");
}
