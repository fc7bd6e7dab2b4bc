/*
 * Flattens the state of a search into the one list of items that the screen draws. Headings, hits,
 * carousels and recent conversations become entries of a single array, each with its own key.
 * Sections are built separately and joined in a fixed order: conversations, messages or media,
 * drafts. Nothing is fetched or changed here.
 */
import type { ConversationRowVM, SearchResult } from "@/repositories/client";
import type { StringTable } from "@/strings/table";
import { hasSubject, hitKey, type SearchState } from "../searchState";

/** The media hits of one conversation. */
export interface MediaResultGroup {
  conversationId: string;
  title: string;
  archived: boolean;
  results: SearchResult[];
}

/**
 * Keys must differ across the whole list: they identify the rows for React and let the list find a
 * row after a change. Hence the heading and the carousel of one conversation have different
 * prefixes.
 */
export type SearchItem = { key: string } & (
  | { kind: "heading"; title: string; count?: number; archived?: boolean }
  | { kind: "conversation"; conversation: ConversationRowVM }
  | { kind: "hit"; result: SearchResult }
  | { kind: "media"; group: MediaResultGroup }
);

/** One group for each conversation, in the order of their first hits. */
export function groupMediaResults(results: readonly SearchResult[], untitled: string): MediaResultGroup[] {
  // A Map keeps the order in which keys were first set, and setting one again doesn't move it.
  // Hits of Trip, Other, Trip thus give Trip with two results, then Other.
  const groups = new Map<string, MediaResultGroup>();
  for (const result of results) {
    const { conversationId, conversationTitle, conversationArchived: archived } = result;
    const title = conversationTitle?.trim() || untitled;
    // Title and archived state are taken from the conversation's first hit.
    const group = groups.get(conversationId) ?? { conversationId, title, archived, results: [] };
    group.results.push(result);
    groups.set(conversationId, group);
  }
  return [...groups.values()];
}

function section(key: string, title: string, items: SearchItem[]): SearchItem[] {
  // An empty section yields no heading either, so a search without hits gives an empty list and
  // the placeholder can show.
  return items.length > 0 ? [{ kind: "heading", key, title }, ...items] : [];
}

function hitSection(key: string, title: string, results: readonly SearchResult[]): SearchItem[] {
  return section(
    key,
    title,
    results.map((result) => ({ kind: "hit", key: hitKey(result), result })),
  );
}

/** Not counted while `more` are on their way, which may belong to it. */
function mediaSection(group: MediaResultGroup, more: boolean): SearchItem[] {
  const { conversationId, title, archived, results } = group;
  const count = more ? undefined : results.length;
  return [
    { kind: "heading", key: `media:${conversationId}`, title, count, archived },
    { kind: "media", key: `group:${conversationId}`, group },
  ];
}

/** What the list shows: the hits under their headings or, while nothing is searched, the recent conversations. */
export function searchItems(
  search: SearchState,
  recent: readonly ConversationRowVM[],
  strings: StringTable,
): SearchItem[] {
  if (!hasSubject(search)) {
    // The conversations filter applies to the recent ones too: switched off, it leaves nothing to
    // browse.
    const rows = search.filters.conversation_title ? recent : [];
    return section(
      "browse",
      strings.conversationsPlural,
      rows.map((conversation) => ({ kind: "conversation", key: `browse:${conversation.id}`, conversation })),
    );
  }
  return [
    ...hitSection("conversations", strings.conversationsPlural, search.conversations),
    ...(search.media
      ? groupMediaResults(search.messages, strings.untitled).flatMap((group) =>
          mediaSection(group, search.hasMoreMessages),
        )
      : hitSection("messages", strings.messagesPlural, search.messages)),
    ...hitSection("drafts", strings.draftsPlural, search.drafts),
  ];
}
