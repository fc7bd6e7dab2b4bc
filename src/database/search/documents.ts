// A document lives in several tables that are always written together. No writer opens a transaction: each
// runs inside its caller's, so that the index changes together with the data.
import type { Diagnostics, SearchEntityType } from "@/domain";
import type { SqlDriver } from "../driver";
import type { TransactionScope } from "../transactor";
import { CREATE_FULL_TEXT_TABLE } from "./fullTextTable";
import { copyMarks, indexMarks, insertMarks, rebuildSearchMarks } from "./markIndex";
import {
  copyIntoFullText,
  FOUND_FOCUS_DRAFTS,
  projectDrafts,
  projectFocusDrafts,
  projectMessages,
  projectTitles,
} from "./projection";
import { indexUnspaced, insertUnspaced, rebuildUnspacedIndex } from "./unspacedIndex";

interface DocumentPlace {
  entityType: SearchEntityType;
  entityId: string;
  conversationId: string;
  updatedAt: number;
}

export interface SearchDocumentInput extends DocumentPlace {
  messageId: string | null;
  text: string | null;
}

/** Removing takes the engine a while, and nothing else is served meanwhile. */
const REMOVED_AT_ONCE = 500;
const IN_LIST = "IN (SELECT value FROM json_each(?))";
const OF_CONVERSATIONS = `conversation_id ${IN_LIST}`;
const ROW_ID = "(SELECT rowid FROM search_documents WHERE id = ?1)";

const documentId = (entityType: SearchEntityType, entityId: string) => `${entityType}:${entityId}`;

async function unindex(driver: SqlDriver, id: string): Promise<void> {
  await driver.runAsync(`DELETE FROM search_fts WHERE rowid = ${ROW_ID}`, [id]);
  await driver.runAsync(`DELETE FROM search_letters WHERE rowid = ${ROW_ID}`, [id]);
  await driver.runAsync("DELETE FROM search_marks WHERE document_id = ?", [id]);
}

async function removeWhere(driver: SqlDriver, where: string, list: readonly string[]): Promise<void> {
  if (list.length === 0) return;
  const params = [JSON.stringify(list)];
  const documents = `FROM search_documents WHERE ${where}`;
  await driver.runAsync(`DELETE FROM search_fts WHERE rowid IN (SELECT rowid ${documents})`, params);
  await driver.runAsync(`DELETE FROM search_letters WHERE rowid IN (SELECT rowid ${documents})`, params);
  await driver.runAsync(`DELETE FROM search_marks WHERE document_id IN (SELECT id ${documents})`, params);
  await driver.runAsync(`DELETE ${documents}`, params);
}

/** Writes one document, or removes it when the text is blank. */
export async function upsertSearchDocument(driver: SqlDriver, input: SearchDocumentInput): Promise<void> {
  const { entityType, entityId, messageId, conversationId, text, updatedAt } = input;
  if (!text?.trim()) return removeSearchDocument(driver, entityType, entityId);

  const id = documentId(entityType, entityId);
  await unindex(driver, id);
  await insertMarks(driver, [{ id, text }]);
  await driver.runAsync(
    `INSERT INTO search_documents (id, entity_type, entity_id, message_id, conversation_id, text, updated_at_ms)
     VALUES (?, ?, ?, ?, ?, ?, ?)
     ON CONFLICT (id) DO UPDATE SET text = excluded.text, updated_at_ms = excluded.updated_at_ms`,
    [id, entityType, entityId, messageId, conversationId, text, updatedAt],
  );
  await driver.runAsync(
    `INSERT INTO search_fts (rowid, document_id, conversation_id, message_id, entity_type, text)
     VALUES (${ROW_ID}, ?1, ?2, ?3, ?4, ?5)`,
    [id, conversationId, messageId, entityType, text],
  );
  await insertUnspaced(driver, { id, text });
}

export async function removeSearchDocument(
  driver: SqlDriver,
  entityType: SearchEntityType,
  entityId: string,
): Promise<void> {
  const id = documentId(entityType, entityId);
  await unindex(driver, id);
  await driver.runAsync("DELETE FROM search_documents WHERE id = ?", [id]);
}

export function removeSearchDocuments(
  driver: SqlDriver,
  entityType: SearchEntityType,
  entityIds: readonly string[],
): Promise<void> {
  const ids = entityIds.map((entityId) => documentId(entityType, entityId));
  return removeWhere(driver, `id ${IN_LIST}`, ids);
}

export function removeConversationSearchDocuments(driver: SqlDriver, conversationId: string): Promise<void> {
  return removeConversationsSearchDocuments(driver, [conversationId]);
}

export function removeConversationsSearchDocuments(
  driver: SqlDriver,
  conversationIds: readonly string[],
): Promise<void> {
  return removeWhere(driver, OF_CONVERSATIONS, conversationIds);
}

/** Removes some of the documents that conversations in the trash still have, and says whether there may be more. */
export async function removeTrashFromSearch(driver: SqlDriver): Promise<boolean> {
  const left = await driver.getAllAsync<{ id: string }>(
    `SELECT d.id FROM conversations c CROSS JOIN search_documents d ON d.conversation_id = c.id
     WHERE c.deleted_at_ms IS NOT NULL LIMIT ${REMOVED_AT_ONCE}`,
  );
  const ids = left.map(({ id }) => id);
  await removeWhere(driver, `id ${IN_LIST}`, ids);
  return ids.length === REMOVED_AT_ONCE;
}

/** Projects whole conversations anew from their rows; for one in the trash it only removes. */
export async function indexConversationsSearchDocuments(
  driver: SqlDriver,
  conversationIds: readonly string[],
): Promise<void> {
  if (conversationIds.length === 0) return;
  await removeConversationsSearchDocuments(driver, conversationIds);
  const params = [JSON.stringify(conversationIds)];
  for (const project of [projectTitles, projectMessages, projectDrafts, projectFocusDrafts]) {
    await driver.runAsync(project(`c.id ${IN_LIST}`), params);
  }
  await driver.runAsync(copyIntoFullText(OF_CONVERSATIONS), params);
  await indexUnspaced(driver, OF_CONVERSATIONS, params);
  await indexMarks(driver, OF_CONVERSATIONS, params);
}

/** Projects the unsent replies to these messages, and the thoughts that continue them, anew from their rows. */
export async function indexFocusDrafts(driver: SqlDriver, messageIds: readonly string[]): Promise<void> {
  const ids = messageIds.flatMap((id) => [`${id}:reply`, `${id}:continue`]);
  await removeSearchDocuments(driver, "draft_text", ids);
  await driver.runAsync(projectFocusDrafts(`f.origin_message_id ${IN_LIST}`), [JSON.stringify(messageIds)]);
  const documents = [JSON.stringify(ids.map((id) => documentId("draft_text", id)))];
  await driver.runAsync(copyIntoFullText(`id ${IN_LIST}`), documents);
  await indexUnspaced(driver, `id ${IN_LIST}`, documents);
  await indexMarks(driver, `id ${IN_LIST}`, documents);
}

/** The same for all that have no document yet, in a file from a time when they weren't searched. */
export async function ensureFocusDraftDocuments(
  driver: SqlDriver,
  transactor: TransactionScope,
  diagnostics: Diagnostics,
): Promise<void> {
  const missing = await driver.getAllAsync<{ id: string }>(
    `SELECT DISTINCT f.origin_message_id AS id ${FOUND_FOCUS_DRAFTS} AND NOT EXISTS (
       SELECT 1 FROM search_documents WHERE id = 'draft_text:' || f.origin_message_id || ':' || f.focus_kind)`,
  );
  if (missing.length === 0) return;
  const messageIds = missing.map(({ id }) => id);
  // On a full disk they are found after a later start.
  await transactor
    .run(({ driver }) => indexFocusDrafts(driver, messageIds))
    .catch((error) => diagnostics.report("search_index_failed", error));
}

/**
 * Gives copies of messages, which are new in this conversation, the documents of their originals. `copies` is
 * a JSON object from each original's id to its copy's.
 */
export async function copyMessageSearchDocuments(
  driver: SqlDriver,
  conversationId: string,
  copies: string,
): Promise<void> {
  await driver.runAsync(
    `INSERT INTO search_documents (id, entity_type, entity_id, message_id, conversation_id, text, updated_at_ms)
     SELECT 'message_text:' || m.id, 'message_text', m.id, m.id, ?2, original.text, m.updated_at_ms
     FROM json_each(?1) copy CROSS JOIN search_documents original ON original.id = 'message_text:' || copy.key
     CROSS JOIN messages m ON m.id = copy.value`,
    [copies, conversationId],
  );
  const ofCopies = "id IN (SELECT 'message_text:' || value FROM json_each(?))";
  await driver.runAsync(copyIntoFullText(ofCopies), [copies]);
  await indexUnspaced(driver, ofCopies, [copies]);
  await copyMarks(driver, copies);
}

/** Moves one document to another conversation; an entity without a document is left alone. */
export async function reassignSearchDocumentConversation(
  driver: SqlDriver,
  { entityType, entityId, conversationId, updatedAt }: DocumentPlace,
): Promise<void> {
  const id = documentId(entityType, entityId);
  const { changes } = await driver.runAsync(
    "UPDATE search_documents SET conversation_id = ?, updated_at_ms = ? WHERE id = ?",
    [conversationId, updatedAt, id],
  );
  if (changes === 0) return;
  await driver.runAsync(`UPDATE search_fts SET conversation_id = ?2 WHERE rowid = ${ROW_ID}`, [
    id,
    conversationId,
  ]);
}

/** Builds all its tables anew from the stored rows, whatever state they were in. */
export async function rebuildSearchIndex(driver: SqlDriver): Promise<void> {
  await driver.execAsync(`
    DROP TABLE IF EXISTS search_fts;
    ${CREATE_FULL_TEXT_TABLE};
    DELETE FROM search_documents;
    ${projectTitles()};
    ${projectMessages()};
    ${projectDrafts()};
    ${projectFocusDrafts()};
    ${copyIntoFullText()};
  `);
  await rebuildUnspacedIndex(driver);
  await rebuildSearchMarks(driver);
}
