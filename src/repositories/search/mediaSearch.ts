import { parseSearchQuery, type SqlDriver } from "@/database";
import { SEARCH_MEDIA_KINDS, type SearchMediaScope } from "@/domain";
import { ASSET_COLUMNS, type AssetRow, toAsset } from "../assets/rows";
import { fromAttachments, holdsQuery } from "./attachments";
import type { SearchOptions, SearchResult } from "./records";
import { readSnippets } from "./snippets";
import { COLLAPSED_INTO, createBindings, inScope, searchLimit } from "./statement";

const MEDIA_PREFIX = "media:";

interface MediaRow extends AssetRow {
  message_id: string;
  message_created_at_ms: number;
  message_updated_at_ms: number;
  collapsed_into: string | null;
  conversation_id: string;
  title: string | null;
  archived_at_ms: number | null;
}

/** One result for each attachment, newest message first; with a query, only those whose message's text holds it. */
export async function searchMedia(
  driver: SqlDriver,
  query: string,
  scope: SearchMediaScope,
  options: SearchOptions,
): Promise<SearchResult[]> {
  const { entityTypes, marked, cursor, limit } = options;
  const kinds = SEARCH_MEDIA_KINDS[scope];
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
  if (cursor) {
    const assetId = cursor.documentId.slice(MEDIA_PREFIX.length);
    conditions.push(`(m.created_at_ms, a.id) < (${bind.value(cursor.updatedAt)}, ${bind.value(assetId)})`);
  }
  const rows = await driver.getAllAsync<MediaRow>(
    `SELECT ${ASSET_COLUMNS}, m.id AS message_id, m.created_at_ms AS message_created_at_ms,
       m.updated_at_ms AS message_updated_at_ms, ${COLLAPSED_INTO}, m.conversation_id, c.title, c.archived_at_ms
     ${fromAttachments(kinds, bind)} AND ${conditions.join(" AND ")}
     ORDER BY m.created_at_ms DESC, a.id DESC ${bind.limit(searchLimit(limit))}`,
    bind.params,
  );
  const snippets = await readSnippets(
    driver,
    query,
    rows.map((row) => row.message_id),
  );

  return rows.map((row) => {
    const documentId = MEDIA_PREFIX + row.id;
    return {
      documentId,
      entityType: "message_text",
      conversationId: row.conversation_id,
      conversationTitle: row.title,
      conversationArchived: row.archived_at_ms !== null,
      messageId: row.message_id,
      snippet: snippets.get(row.message_id) ?? "",
      timestamp: row.message_created_at_ms,
      updatedAt: row.message_updated_at_ms,
      cursor: { rank: 0, updatedAt: row.message_created_at_ms, documentId },
      collapsedIntoMessageId: row.collapsed_into,
      media: { assetId: row.id, kind: row.kind, name: row.display_name, asset: toAsset(row) },
    };
  });
}
