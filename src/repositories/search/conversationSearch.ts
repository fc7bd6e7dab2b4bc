/*
 * Finds the hits of a search within one conversation, and then fills in what a list shows of them.
 * `findInConversation` picks a path by filter: attachments are found by their message, links by
 * reading addresses out of candidate texts, the rest by text search. It returns bare hits in list
 * order. `describeHits` takes such hits, or a part of them, and keeps their order.
 */
import { parseSearchQuery, type SqlDriver } from "@/database";
import { type AssetKind, type ConversationSearchFilter, extractLinks } from "@/domain";
import { readMessageAssets } from "../assets/attachments";
import { LIST, toList } from "../sqlList";
import { fromAttachments, holdsQuery } from "./attachments";
import type { ConversationHit, ConversationSearchItem } from "./records";
import { readSnippets } from "./snippets";
import { createBindings } from "./statement";
import { findMessages } from "./textSearch";

const ATTACHMENT_KINDS = {
  photos: ["image", "gif"],
  videos: ["video"],
  docs: ["file"],
} satisfies Record<string, AssetKind[]>;

function findAttachments(
  driver: SqlDriver,
  conversationId: string,
  query: string,
  filter: keyof typeof ATTACHMENT_KINDS,
): Promise<ConversationHit[]> {
  const bind = createBindings();
  const parsed = parseSearchQuery(query);
  // A blank query becomes TRUE, so the filter lists every attachment of its kinds. Otherwise the
  // conditions are alternatives: a document counts by its message's text or by its own name.
  const hitWhen = [parsed ? holdsQuery(parsed, bind) : "TRUE"];
  if (parsed && filter === "docs") {
    // As LIKE would, this folds ASCII letters only; it has no wildcards to escape and no limit of length.
    hitWhen.push(`instr(lower(a.display_name), lower(${bind.value(query.trim())})) > 0`);
  }
  return driver.getAllAsync<ConversationHit>(
    `SELECT m.id AS messageId, a.id AS assetId ${fromAttachments(ATTACHMENT_KINDS[filter], bind)}
       AND m.conversation_id = ${bind.value(conversationId)} AND (${hitWhen.join(" OR ")})
     ORDER BY m.created_at_ms DESC, m.id DESC, attached.position`,
    bind.params,
  );
}

const spellsOutAddress = (text: string) => `(${text} LIKE '%http://%' OR ${text} LIKE '%https://%')`;
/** A bare address has a full stop before its last part. */
const mayHoldAddress = (text: string) => `(${text} GLOB '*.[^ ]*' OR ${spellsOutAddress(text)})`;

/** Messages with an address in their text; when the query is blank, only a spelt-out one counts. */
async function findLinks(
  driver: SqlDriver,
  conversationId: string,
  query: string,
): Promise<ConversationHit[]> {
  const found = parseSearchQuery(query)
    ? await findMessages(driver, query, { conversationId }, [mayHoldAddress("d.text")])
    : null;
  // `json_each` numbers the found ids by their place in the list, so ordering by `found.key` keeps
  // the order in which the text search returned them.
  const rows = await driver.getAllAsync<{ id: string; text: string | null }>(
    found
      ? `SELECT m.id, m.text FROM json_each(?) found CROSS JOIN messages m ON m.id = found.value ORDER BY found.key`
      : `SELECT m.id, m.text FROM messages m
         WHERE m.conversation_id = ? AND m.deleted_at_ms IS NULL AND ${spellsOutAddress("m.text")}
         ORDER BY m.created_at_ms DESC, m.id DESC`,
    [found ? toList(found) : conversationId],
  );
  return rows.flatMap(({ id, text }) => {
    // Only the first address counts, so a message with two links is still one hit.
    const [link] = extractLinks(text);
    return link ? [{ messageId: id, link: link.url }] : [];
  });
}

/** All hits in one conversation. Every filter but "all" lists what it covers when the query is blank. */
export async function findInConversation(
  driver: SqlDriver,
  conversationId: string,
  query: string,
  filter: ConversationSearchFilter,
): Promise<ConversationHit[]> {
  switch (filter) {
    case "photos":
    case "videos":
    case "docs":
      return findAttachments(driver, conversationId, query, filter);
    case "links":
      return findLinks(driver, conversationId, query);
    default: {
      // "all" is no mark, so it must not reach the search as one; the filters left over are passed
      // on as marks.
      const marked = filter === "all" ? undefined : filter;
      const found = await findMessages(driver, query, { conversationId, marked });
      return found.map((messageId) => ({ messageId }));
    }
  }
}

/** What a list shows of these hits. One whose message has been deleted since is left out. */
export async function describeHits(
  driver: SqlDriver,
  query: string,
  hits: readonly ConversationHit[],
): Promise<ConversationSearchItem[]> {
  const messageIds = hits.map((hit) => hit.messageId);
  const rows = await driver.getAllAsync<{ id: string; created_at_ms: number }>(
    `SELECT m.id, m.created_at_ms FROM messages m
     WHERE m.id IN ${LIST} AND m.deleted_at_ms IS NULL`,
    [toList(messageIds)],
  );
  // The query returns rows in no set order, so they are looked up by id while the hits set the
  // order. Two photos of one message are two hits with the same message, which is why an item's id
  // is built from the asset when there is one.
  const messages = new Map(rows.map((row) => [row.id, row]));
  const snippets = await readSnippets(driver, query, messageIds);
  const assets = await readMessageAssets(driver, messageIds);
  return hits.flatMap(({ messageId, assetId, link = null }) => {
    const message = messages.get(messageId);
    if (!message) return [];
    return {
      id: assetId ? `asset:${assetId}` : `message_text:${messageId}`,
      messageId,
      snippet: snippets.get(messageId) ?? "",
      timestamp: message.created_at_ms,
      assetIds: assetId ? [assetId] : (assets.get(messageId) ?? []).map((asset) => asset.id),
      link,
    };
  });
}
