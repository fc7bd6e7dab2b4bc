import type { SqlDriver } from "@/database";
import { SEARCH_MEDIA_KINDS, type SearchMediaScope } from "@/domain";
import { toAsset } from "../assets/rows";
import { type AttachmentRow, attachmentSnippet, belongsToMatch, selectAttachments } from "./attachments";
import type { SearchOptions, SearchResult } from "./records";
import { createBindings, inScope, searchLimit } from "./statement";
import { bestMatches } from "./textSearch";

const MEDIA_PREFIX = "media:";

/** One result for each attachment, newest message first; with a query, only those of the best text matches. */
export async function searchMedia(
  driver: SqlDriver,
  query: string,
  scope: SearchMediaScope,
  options: SearchOptions,
): Promise<SearchResult[]> {
  const { entityTypes, marked, cursor, limit } = options;
  const kinds = SEARCH_MEDIA_KINDS[scope];
  if (kinds.length === 0 || entityTypes?.includes("message_text") === false) return [];
  const matches = await bestMatches(driver, query, options);
  if (matches?.size === 0) return [];

  const bind = createBindings();
  const conditions = [inScope(options, bind)];
  if (matches) conditions.push(belongsToMatch(matches, bind));
  if (marked) {
    conditions.push(
      `EXISTS (SELECT 1 FROM message_marks WHERE message_id = m.id AND kind = ${bind.value(marked)})`,
    );
  }
  if (cursor) {
    const assetId = cursor.documentId.slice(MEDIA_PREFIX.length);
    conditions.push(`(m.created_at_ms, a.id) < (${bind.value(cursor.updatedAt)}, ${bind.value(assetId)})`);
  }
  const rows = await driver.getAllAsync<AttachmentRow>(
    `${selectAttachments(kinds, bind)} AND ${conditions.join(" AND ")}
     ORDER BY m.created_at_ms DESC, a.id DESC ${bind.limit(searchLimit(limit))}`,
    bind.params,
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
      snippet: attachmentSnippet(row, matches),
      timestamp: row.message_created_at_ms,
      updatedAt: row.message_updated_at_ms,
      cursor: { rank: 0, updatedAt: row.message_created_at_ms, documentId },
      collapsedIntoMessageId: row.collapsed_into,
      media: { assetId: row.id, kind: row.kind, name: row.display_name, asset: toAsset(row) },
    };
  });
}
