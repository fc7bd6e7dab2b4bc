import { type ParsedSearchQuery, parseSearchQuery, type SqlDriver } from "@/database";
import { SEARCH_ENTITY_TYPES, type SearchEntityType } from "@/domain";
import { mediaPreviewSql, parseMediaPreview } from "../records/mediaPreview";
import { isCollapsedSource } from "../records/messageSelect";
import type { FocusDraftKind } from "../records/types";
import { IS_ORPHAN } from "../unsent/focusDrafts";
import { isNarrow, type Reach, rankedHits } from "./ranking";
import type { SearchOptions, SearchResult } from "./records";
import { type DocumentRow, snippetColumns, toSnippets } from "./snippets";
import {
  type Bindings,
  COLLAPSED_INTO,
  carriesMarks,
  createBindings,
  EVERYTHING,
  inScope,
  searchLimit,
} from "./statement";

interface HitRow extends DocumentRow {
  id: string;
  entity_type: SearchEntityType;
  conversation_id: string;
  message_id: string | null;
  updated_at_ms: number;
  title: string | null;
  archived_at_ms: number | null;
  timestamp: number;
  score: number;
  collapsed_into: string | null;
  focus_kind: FocusDraftKind | null;
  /** Only in a list of marked messages. */
  media_json?: string | null;
}

/** A condition: the document `d` is no draft, or one whose row is still there. */
const IS_NO_LOST_DRAFT = `(d.entity_type <> 'draft_text'
  OR EXISTS (SELECT 1 FROM drafts WHERE conversation_id = d.conversation_id AND d.message_id IS NULL)
  OR EXISTS (SELECT 1 FROM focus_drafts
    WHERE conversation_id = d.conversation_id AND origin_message_id = d.message_id))`;

const scoreOf = ({ fts }: ParsedSearchQuery) => (fts === null ? "0" : "hit.score");

/** A column: how the draft `d` answers the message `m`. An orphan returns to the conversation's field. */
const FOCUS_KIND = `(SELECT f.focus_kind FROM focus_drafts f
  WHERE d.id = 'draft_text:' || f.origin_message_id || ':' || f.focus_kind
    AND f.conversation_id = d.conversation_id AND f.origin_message_id = d.message_id
    AND NOT ${IS_ORPHAN}) AS focus_kind`;

/** The filters that leave few documents `d`. */
function* narrowings(
  parsed: ParsedSearchQuery,
  { marked }: SearchOptions,
  bind: Bindings,
): Generator<string> {
  yield* carriesMarks(parsed, bind);
  if (marked) {
    yield `d.id IN (SELECT 'message_text:' || message_id FROM message_marks WHERE kind = ${bind.value(marked)})`;
  }
}

function* conditions(parsed: ParsedSearchQuery, options: SearchOptions, bind: Bindings): Generator<string> {
  const { entityTypes, marked, cursor } = options;
  yield inScope(options, bind);
  yield "(m.deleted_at_ms IS NULL OR d.entity_type = 'draft_text')";
  yield IS_NO_LOST_DRAFT;
  if (marked) yield `NOT ${isCollapsedSource("m.id")}`;
  if (entityTypes && !SEARCH_ENTITY_TYPES.every((type) => entityTypes.includes(type))) {
    yield `d.entity_type IN ${bind.list(entityTypes)}`;
  }
  if (cursor) {
    yield `(-${scoreOf(parsed)}, d.updated_at_ms, d.id)
      < (${bind.value(-cursor.rank)}, ${bind.value(cursor.updatedAt)}, ${bind.value(cursor.documentId)})`;
  }
}

/** The marked messages in the form of documents. Those without text have none in the index. */
function markedDocuments(kind: string, bind: Bindings): string {
  return `(SELECT marked.rowid AS rowid, 'message_text:' || marked.id AS id, 'message_text' AS entity_type,
      marked.conversation_id, marked.id AS message_id, marked.updated_at_ms, COALESCE(marked.text, '') AS text
    FROM message_marks k CROSS JOIN messages marked ON marked.id = k.message_id
    WHERE k.kind = ${bind.value(kind)} AND marked.deleted_at_ms IS NULL) AS d`;
}

interface Found {
  /** The documents `d`, for a FROM clause. */
  documents: string;
  /** Conditions that they have yet to meet. */
  unmet: readonly string[];
  order: string;
}

/** Only those documents that meet the conditions `among` are ranked. */
function findDocuments(
  parsed: ParsedSearchQuery,
  options: SearchOptions,
  among: readonly string[],
  reach: Reach,
  bind: Bindings,
): Found {
  const order = "d.updated_at_ms DESC, d.id DESC";
  if (parsed === EVERYTHING && options.marked) {
    return { documents: markedDocuments(options.marked, bind), unmet: among, order };
  }
  const narrowing = [...narrowings(parsed, options, bind), ...among];
  if (parsed.fts === null) return { documents: "search_documents d", unmet: narrowing, order };
  return {
    documents: `${rankedHits(parsed, options, narrowing, reach, bind)} AS hit
      CROSS JOIN search_documents d ON d.rowid = hit.rowid`,
    unmet: [],
    order: `hit.score, ${order}`,
  };
}

function selectHits(parsed: ParsedSearchQuery, options: SearchOptions, reach: Reach, bind: Bindings): string {
  const { documents, unmet, order } = findDocuments(parsed, options, [], reach, bind);
  const listed = parsed === EVERYTHING;
  // The cross joins fix the order: from the few hits to their rows, never from a conversation to all of its.
  return `
    SELECT d.id, d.entity_type, d.conversation_id, d.message_id, d.updated_at_ms, c.title,
      c.archived_at_ms,
      CASE d.entity_type
        WHEN 'message_text' THEN m.created_at_ms
        WHEN 'draft_text' THEN d.updated_at_ms
        ELSE c.last_activity_at_ms
      END AS timestamp,
      ${scoreOf(parsed)} AS score, ${snippetColumns(parsed, bind)},
      ${listed ? `${mediaPreviewSql("m.id")} AS media_json,` : ""} ${COLLAPSED_INTO}, ${FOCUS_KIND}
    FROM ${documents}
    CROSS JOIN conversations c ON c.id = d.conversation_id
    LEFT JOIN messages m ON m.id = d.message_id
    WHERE ${[...conditions(parsed, options, bind), ...unmet].join(" AND ")}
    ORDER BY ${order}
    ${bind.limit(searchLimit(options.limit))}`;
}

async function readHits(
  driver: SqlDriver,
  parsed: ParsedSearchQuery,
  options: SearchOptions,
): Promise<HitRow[]> {
  const read = (reach: Reach) => {
    const bind = createBindings();
    return driver.getAllAsync<HitRow>(selectHits(parsed, options, reach, bind), bind.params);
  };
  const best = isNarrow(parsed, options) ? [] : await read("shortlist");
  return best.length === searchLimit(options.limit) ? best : read("all");
}

/** Titles, messages and drafts: the best match first, then the one changed last. */
export async function searchTexts(
  driver: SqlDriver,
  query: string,
  options: SearchOptions,
): Promise<SearchResult[]> {
  const parsed = parseSearchQuery(query) ?? (options.marked ? EVERYTHING : null);
  if (!parsed || options.entityTypes?.length === 0) return [];

  const rows = await readHits(driver, parsed, options);
  const snippets = await toSnippets(driver, parsed, rows);
  return rows.map((row, index) => {
    const attachments = parseMediaPreview(row.media_json ?? null);
    return {
      documentId: row.id,
      entityType: row.entity_type,
      conversationId: row.conversation_id,
      conversationTitle: row.title,
      conversationArchived: row.archived_at_ms !== null,
      messageId: row.entity_type === "message_text" || row.focus_kind ? row.message_id : null,
      ...(row.focus_kind && { focusKind: row.focus_kind }),
      snippet: snippets[index] ?? "",
      timestamp: row.timestamp,
      updatedAt: row.updated_at_ms,
      cursor: { rank: row.score, updatedAt: row.updated_at_ms, documentId: row.id },
      collapsedIntoMessageId: row.collapsed_into,
      ...(attachments && { attachments }),
    };
  });
}

/**
 * The ids of all messages in a conversation whose text holds the query, the best match first; with a mark only
 * those that carry it, and all of them when the query is blank. `among` are further conditions on the documents `d`.
 */
export async function findMessages(
  driver: SqlDriver,
  query: string,
  { conversationId, marked }: { conversationId: string; marked?: SearchOptions["marked"] },
  among: readonly string[] = [],
): Promise<string[]> {
  const parsed = parseSearchQuery(query) ?? (marked ? EVERYTHING : null);
  if (!parsed) return [];
  const bind = createBindings();
  const ofMessages = ["d.entity_type = 'message_text'", ...among];
  if (marked) ofMessages.push(`NOT ${isCollapsedSource("d.message_id")}`);
  const { documents, unmet, order } = findDocuments(
    parsed,
    { conversationId, marked },
    ofMessages,
    "all",
    bind,
  );
  // As one text, because reading thousands of rows takes longer than ranking them.
  const found = await driver.getFirstAsync<{ ids: string }>(
    `SELECT json_group_array(id) AS ids FROM (
       SELECT d.message_id AS id FROM ${documents}
       WHERE ${[`d.conversation_id = ${bind.value(conversationId)}`, ...unmet].join(" AND ")}
       ORDER BY ${order} ${bind.limit(-1)})`,
    bind.params,
  );
  return JSON.parse(found?.ids ?? "[]");
}
