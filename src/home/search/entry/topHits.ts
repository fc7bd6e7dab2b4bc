import type { ConversationRowVM, SearchResult } from "@/repositories/client";
import { titleHitOf } from "../results";
import type { SearchState } from "../searchState";

const TOP_HITS = 5;

/** The few hits that the bar shows. The index knows no conversation without a title, so those are matched here. */
export function topHits(
  search: Pick<SearchState, "query" | "conversations" | "messages" | "drafts">,
  rows: readonly ConversationRowVM[],
  untitled: string,
  tag: string,
): SearchResult[] {
  const query = search.query.trim().toLocaleLowerCase(tag);
  const meansUntitled = query !== "" && untitled.toLocaleLowerCase(tag).includes(query);
  const nameless = (meansUntitled ? rows : [])
    .filter(({ title }) => !title?.trim())
    .slice(0, TOP_HITS)
    .map((row) => titleHitOf(row, `conversation_title:${row.id}`, untitled));
  return [...search.conversations, ...nameless, ...search.messages, ...search.drafts].slice(0, TOP_HITS);
}
