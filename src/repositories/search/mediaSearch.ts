/*
 * Searches attachments across conversations and returns one result for each, a page at a time. The
 * conditions for scope, query, mark and cursor are gathered as SQL text around one shared set of
 * bindings, then joined to the common attachment query. Snippets are read afterwards for the
 * messages on the page. The cursor of each result repeats the values that the rows are sorted by,
 * so the two must change together.
 */
import { parseSearchQuery, type SqlDriver } from "@/database";
import { SEARCH_MEDIA_KINDS, type SearchMediaScope } from "@/domain";
import { ASSET_COLUMNS, type AssetRow, toAsset } from "../assets/rows";
import { fromAttachments, holdsQuery } from "./attachments";
import type { SearchOptions, SearchResult } from "./records";
import { readSnippets } from "./snippets";
import { COLLAPSED_INTO, createBindings, inScope, searchLimit } from "./statement";

interface MediaRow extends AssetRow {
  message_id: string;
  position: number;
  message_created_at_ms: number;
  message_updated_at_ms: number;
  collapsed_into: string | null;
  conversation_id: string;
  title: string | null;
  archived_at_ms: number | null;
}

/**
 * One result for each attachment, newest message first, and in the message's own order; with a query, only those
 * whose message's text holds it.
 */
export async function searchMedia(
  driver: SqlDriver,
  query: string,
  scope: SearchMediaScope,
  options: SearchOptions,
): Promise<SearchResult[]> {
  const { entityTypes, marked, cursor, limit } = options;
  const kinds = SEARCH_MEDIA_KINDS[scope];
  // Attachments count as message texts here. Absent `entityTypes` give undefined, which isn't
  // false, so the search goes on; an empty list ends it.
  if (kinds.length === 0 || entityTypes?.includes("message_text") === false) return [];

  const bind = createBindings();
  const conditions = [inScope(options, bind)];
  const parsed = parseSearchQuery(query);
  if (parsed) conditions.push(holdsQuery(parsed, bind));
  if (marked) {
    conditions.push(
      `EXISTS (SELECT 1 FROM message_marks WHERE message_id = m.id AND kind = ${bind.value(marked)})`,
    );
  }
  // Time and id descend but the position ascends, so it is negated to let one comparison cover all
  // three. After position 1 comes position 2 of the same message, as -2 < -1.
  if (cursor) {
    // By the message and not by the attachment, which a duplicated conversation shares with the original.
    conditions.push(`(m.created_at_ms, 'message_text:' || m.id, -attached.position)
      < (${bind.value(cursor.updatedAt)}, ${bind.value(cursor.documentId)}, ${bind.value(-cursor.rank)})`);
  }
  const rows = await driver.getAllAsync<MediaRow>(
    `SELECT ${ASSET_COLUMNS}, m.id AS message_id, attached.position, m.created_at_ms AS message_created_at_ms,
       m.updated_at_ms AS message_updated_at_ms, ${COLLAPSED_INTO}, m.conversation_id, c.title, c.archived_at_ms
     ${fromAttachments(kinds, bind)} AND ${conditions.join(" AND ")}
     ORDER BY m.created_at_ms DESC, m.id DESC, attached.position ${bind.limit(searchLimit(limit))}`,
    bind.params,
  );
  // Attachments of one message share its snippet, which is looked up by message id.
  const snippets = await readSnippets(
    driver,
    query,
    rows.map((row) => row.message_id),
  );

  // The cursor's `updatedAt` holds the creation time, since that is the sort key; the result's own
  // `updatedAt` is the time of the last change.
  return rows.map((row) => ({
    documentId: `media:${row.id}`,
    entityType: "message_text",
    conversationId: row.conversation_id,
    conversationTitle: row.title,
    conversationArchived: row.archived_at_ms !== null,
    messageId: row.message_id,
    snippet: snippets.get(row.message_id) ?? "",
    timestamp: row.message_created_at_ms,
    updatedAt: row.message_updated_at_ms,
    cursor: {
      rank: row.position,
      updatedAt: row.message_created_at_ms,
      documentId: `message_text:${row.message_id}`,
    },
    collapsedIntoMessageId: row.collapsed_into,
    media: { assetId: row.id, kind: row.kind, name: row.display_name, asset: toAsset(row) },
  }));
}
