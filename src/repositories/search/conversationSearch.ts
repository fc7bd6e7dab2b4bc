import { parseSearchQuery, type SqlDriver } from "@/database";
import { type AssetKind, extractLinks } from "@/domain";
import { readMessageAssets } from "../assets/attachments";
import { LIST, toList } from "../sqlList";
import { type AttachmentRow, attachmentSnippet, belongsToMatch, selectAttachments } from "./attachments";
import type { ConversationSearchItem, ConversationSearchOptions } from "./records";
import { type StretchRow, stretchColumns, toSnippet } from "./snippets";
import { COLLAPSED_INTO, createBindings, MAX_LIMIT, searchLimit } from "./statement";
import { bestMatches, type MessageHit, searchMessages } from "./textSearch";

interface Search {
  driver: SqlDriver;
  conversationId: string;
  query: string;
  limit: number;
}

type Hit = Omit<ConversationSearchItem, "assetIds">;

const ATTACHMENT_KINDS = {
  photos: ["image", "gif"],
  videos: ["video"],
  docs: ["file"],
} satisfies Record<string, AssetKind[]>;

const firstLink = (text: string | null | undefined) => extractLinks(text)[0]?.url ?? null;

function toHit({ documentId, messageId, collapsedIntoMessageId, snippet, timestamp }: MessageHit): Hit {
  return { id: documentId, messageId, collapsedIntoMessageId, snippet, timestamp, link: null };
}

async function withAssetIds(driver: SqlDriver, hits: Hit[]): Promise<ConversationSearchItem[]> {
  if (hits.length === 0) return [];
  const assets = await readMessageAssets(
    driver,
    hits.map((hit) => hit.messageId),
  );
  return hits.map((hit) => ({ ...hit, assetIds: assets.get(hit.messageId)?.map((asset) => asset.id) ?? [] }));
}

async function findAttachments(
  { driver, conversationId, query, limit }: Search,
  filter: keyof typeof ATTACHMENT_KINDS,
): Promise<ConversationSearchItem[]> {
  const matches = await bestMatches(driver, query, { conversationId });
  if (matches?.size === 0 && filter !== "docs") return [];

  const bind = createBindings();
  const hitWhen = [matches ? belongsToMatch(matches, bind) : "TRUE"];
  if (matches && filter === "docs") {
    // As LIKE would, this folds ASCII letters only; it has no wildcards to escape and no limit of length.
    hitWhen.push(`instr(lower(a.display_name), lower(${bind.value(query.trim())})) > 0`);
  }
  const rows = await driver.getAllAsync<AttachmentRow>(
    `${selectAttachments(ATTACHMENT_KINDS[filter], bind)}
       AND m.conversation_id = ${bind.value(conversationId)} AND (${hitWhen.join(" OR ")})
     ORDER BY m.created_at_ms DESC, m.id DESC, attached.position ${bind.limit(limit)}`,
    bind.params,
  );
  return rows.map((row) => ({
    id: `asset:${row.id}`,
    messageId: row.message_id,
    collapsedIntoMessageId: row.collapsed_into,
    snippet: attachmentSnippet(row, matches),
    timestamp: row.message_created_at_ms,
    assetIds: [row.id],
    link: null,
  }));
}

interface LinkCandidateRow extends StretchRow {
  id: string;
  text: string;
  created_at_ms: number;
  collapsed_into: string | null;
}

async function newestLinkCandidates({ driver, conversationId }: Search): Promise<Hit[]> {
  const bind = createBindings();
  const rows = await driver.getAllAsync<LinkCandidateRow>(
    `SELECT m.id, m.text, m.created_at_ms, ${stretchColumns("m.text", undefined, bind)}, ${COLLAPSED_INTO}
     FROM messages m
     WHERE m.conversation_id = ${bind.value(conversationId)} AND m.deleted_at_ms IS NULL
       AND (m.text LIKE '%http://%' OR m.text LIKE '%https://%')
     ORDER BY m.created_at_ms DESC, m.id DESC LIMIT ${MAX_LIMIT}`,
    bind.params,
  );
  return rows.map((row) => ({
    id: `message_text:${row.id}`,
    messageId: row.id,
    collapsedIntoMessageId: row.collapsed_into,
    snippet: toSnippet(row, []),
    timestamp: row.created_at_ms,
    link: firstLink(row.text),
  }));
}

async function matchingLinkCandidates({ driver, conversationId, query }: Search): Promise<Hit[]> {
  const found = await searchMessages(driver, query, { conversationId, limit: MAX_LIMIT });
  const rows = await driver.getAllAsync<{ id: string; text: string | null }>(
    `SELECT id, text FROM messages WHERE id IN ${LIST}`,
    [toList(found.map((hit) => hit.messageId))],
  );
  const texts = new Map(rows.map((row) => [row.id, row.text]));
  return found.map((hit) => ({ ...toHit(hit), link: firstLink(texts.get(hit.messageId)) }));
}

async function findLinks(search: Search): Promise<Hit[]> {
  const candidates = parseSearchQuery(search.query) ? matchingLinkCandidates : newestLinkCandidates;
  return (await candidates(search)).filter((hit) => hit.link !== null).slice(0, search.limit);
}

/** Searches one conversation. Every filter but "all" lists what it covers when the query is blank. */
export async function searchConversation(
  driver: SqlDriver,
  conversationId: string,
  query: string,
  { filter = "all", limit }: ConversationSearchOptions,
): Promise<ConversationSearchItem[]> {
  const search = { driver, conversationId, query, limit: searchLimit(limit) };
  switch (filter) {
    case "photos":
    case "videos":
    case "docs":
      return findAttachments(search, filter);
    case "links":
      return withAssetIds(driver, await findLinks(search));
    default: {
      const marked = filter === "all" ? undefined : filter;
      const found = await searchMessages(driver, query, { conversationId, marked, limit });
      return withAssetIds(driver, found.map(toHit));
    }
  }
}
