import {
  MARK_PREFIX_END,
  MAX_MARKS_PER_DOCUMENT,
  type ParsedSearchQuery,
  parseSearchQuery,
  type SqlDriver,
} from "@/database";
import { SEARCH_ENTITY_TYPES, type SearchEntityType } from "@/domain";
import { mediaPreviewSql, parseMediaPreview } from "../records/mediaPreview";
import { isCollapsedSource } from "../records/messageSelect";
import { isNarrow, type Reach, rankedHits } from "./ranking";
import type { SearchOptions, SearchResult } from "./records";
import { type StretchRow, stretchColumns, toSnippet, wordSnippets } from "./snippets";
import { type Bindings, COLLAPSED_INTO, createBindings, inScope, MAX_LIMIT, searchLimit } from "./statement";

/** A hit by words has its `text`, any other its stretch. */
interface HitRow extends StretchRow {
  rowid: number;
  text: string;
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
  /** Only in a list of marked messages. */
  media_json?: string | null;
}

const EVERYTHING: ParsedSearchQuery = { fts: null, words: [], marks: [], tags: [] };

const DRAFT_TIME = "(SELECT updated_at_ms FROM drafts WHERE conversation_id = d.conversation_id)";

const scoreOf = ({ fts }: ParsedSearchQuery) => (fts === null ? "0" : "hit.score");

/** The filters that leave few documents `d`. */
function* narrowings(
  parsed: ParsedSearchQuery,
  { marked }: SearchOptions,
  bind: Bindings,
): Generator<string> {
  const carries = (test: string) => `d.id IN (SELECT document_id FROM search_marks WHERE mark ${test})`;
  for (const mark of parsed.marks) yield carries(`= ${bind.value(mark)}`);
  for (const { mark, prefix } of parsed.tags) {
    const tag = bind.value(mark);
    yield carries(prefix ? `>= ${tag} AND mark < ${bind.value(mark + MARK_PREFIX_END)}` : `= ${tag}`);
  }
  if (marked) {
    yield `d.id IN (SELECT 'message_text:' || message_id FROM message_marks WHERE kind = ${bind.value(marked)})`;
  }
}

function* conditions(parsed: ParsedSearchQuery, options: SearchOptions, bind: Bindings): Generator<string> {
  const { entityTypes, marked, cursor } = options;
  yield inScope(options, bind);
  yield "m.deleted_at_ms IS NULL";
  yield `(d.entity_type <> 'draft_text' OR ${DRAFT_TIME} IS NOT NULL)`;
  if (marked) yield `NOT ${isCollapsedSource("m.id")}`;
  if (entityTypes && !SEARCH_ENTITY_TYPES.every((type) => entityTypes.includes(type))) {
    yield `d.entity_type IN ${bind.list(entityTypes)}`;
  }
  if (cursor) {
    yield `(-${scoreOf(parsed)}, d.updated_at_ms, d.id)
      < (${bind.value(-cursor.rank)}, ${bind.value(cursor.updatedAt)}, ${bind.value(cursor.documentId)})`;
  }
}

const termsOf = ({ marks, tags }: ParsedSearchQuery) => [...marks, ...tags.map((tag) => tag.mark)];

/** The marked messages in the form of documents. Those without text have none in the index. */
function markedDocuments(kind: string, bind: Bindings): string {
  return `(SELECT marked.rowid AS rowid, 'message_text:' || marked.id AS id, 'message_text' AS entity_type,
      marked.conversation_id, marked.id AS message_id, marked.updated_at_ms, COALESCE(marked.text, '') AS text
    FROM message_marks k CROSS JOIN messages marked ON marked.id = k.message_id
    WHERE k.kind = ${bind.value(kind)}) AS d`;
}

function selectHits(parsed: ParsedSearchQuery, options: SearchOptions, reach: Reach, bind: Bindings): string {
  const byWords = parsed.fts !== null;
  const listed = parsed === EVERYTHING && options.marked;
  const narrowing = listed ? [] : [...narrowings(parsed, options, bind)];
  const documents = byWords
    ? `${rankedHits(parsed, options, narrowing, reach, bind)} AS hit
       CROSS JOIN search_documents d ON d.rowid = hit.rowid`
    : listed
      ? markedDocuments(listed, bind)
      : "search_documents d";
  // The cross joins fix the order: from the few hits to their rows, never from a conversation to all of its.
  return `
    SELECT d.rowid, d.id, d.entity_type, d.conversation_id, d.message_id, d.updated_at_ms, c.title,
      c.archived_at_ms,
      CASE d.entity_type
        WHEN 'message_text' THEN m.created_at_ms
        WHEN 'draft_text' THEN ${DRAFT_TIME}
        ELSE c.last_activity_at_ms
      END AS timestamp,
      ${scoreOf(parsed)} AS score,
      ${byWords ? "d.text" : stretchColumns("d.text", termsOf(parsed)[0], bind)},
      ${listed ? `${mediaPreviewSql("m.id")} AS media_json,` : ""} ${COLLAPSED_INTO}
    FROM ${documents}
    CROSS JOIN conversations c ON c.id = d.conversation_id
    LEFT JOIN messages m ON m.id = d.message_id
    WHERE ${[...conditions(parsed, options, bind), ...(byWords ? [] : narrowing)].join(" AND ")}
    ORDER BY ${byWords ? "hit.score, " : ""}d.updated_at_ms DESC, d.id DESC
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
  // No document carries that many (one tag may stand for two terms), and the engine limits a condition's size.
  const terms = termsOf(parsed);
  if (terms.length > MAX_MARKS_PER_DOCUMENT + 1) return [];

  const rows = await readHits(driver, parsed, options);
  const snippets = parsed.fts === null ? [] : await wordSnippets(driver, parsed, rows);
  return rows.map((row, index) => {
    const attachments = parseMediaPreview(row.media_json ?? null);
    return {
      documentId: row.id,
      entityType: row.entity_type,
      conversationId: row.conversation_id,
      conversationTitle: row.title,
      conversationArchived: row.archived_at_ms !== null,
      messageId: row.message_id,
      snippet: snippets[index] ?? toSnippet(row, terms),
      timestamp: row.timestamp,
      updatedAt: row.updated_at_ms,
      cursor: { rank: row.score, updatedAt: row.updated_at_ms, documentId: row.id },
      collapsedIntoMessageId: row.collapsed_into,
      ...(attachments && { attachments }),
    };
  });
}

export type MessageHit = SearchResult & { messageId: string };

export function searchMessages(
  driver: SqlDriver,
  query: string,
  options: SearchOptions,
): Promise<MessageHit[]> {
  return searchTexts(driver, query, { ...options, entityTypes: ["message_text"] }) as Promise<MessageHit[]>;
}

/** The snippets of the messages that match best, by message id; null when the query asks for nothing. */
export async function bestMatches(
  driver: SqlDriver,
  query: string,
  options: SearchOptions,
): Promise<Map<string, string> | null> {
  if (!parseSearchQuery(query)) return null;
  const hits = await searchMessages(driver, query, { ...options, cursor: null, limit: MAX_LIMIT });
  return new Map(hits.map((hit) => [hit.messageId, hit.snippet]));
}
