import { SEARCH_ENTITY_TYPES, type SearchEntityType } from "@/domain";
import type { SearchOptions, SearchResult } from "@/repositories/client";

export const SEARCH_DEBOUNCE_MS = 150;
export const SEARCH_SLOW_MS = 300;
export const CONVERSATION_RESULT_LIMIT = 20;
export const MESSAGE_RESULT_PAGE = 30;
export const DRAFT_RESULT_LIMIT = 20;
/** For pages that are read in one go; the search gives no longer ones. */
export const LONG_PAGE = 100;

export type SearchFilters = Readonly<Record<SearchEntityType, boolean>>;
export type SearchMark = NonNullable<SearchOptions["marked"]>;
type SearchStatus = "idle" | "typing" | "loading" | "results" | "empty" | "error" | "no-filters";

export const DEFAULT_SEARCH_FILTERS: SearchFilters = {
  conversation_title: true,
  message_text: true,
  draft_text: true,
};

/** What is searched. */
export interface SearchTerms {
  /** Exactly as typed. */
  query: string;
  filters: SearchFilters;
  includeArchived: boolean;
  marked: SearchMark | null;
  /** Only the pictures and videos of messages. */
  media: boolean;
}

export interface SearchHits {
  conversations: readonly SearchResult[];
  messages: readonly SearchResult[];
  drafts: readonly SearchResult[];
  hasMoreMessages: boolean;
  loadingMoreMessages: boolean;
}

export interface SearchState extends SearchTerms, SearchHits {
  status: SearchStatus;
  /** A visible search has run for long enough to deserve a spinner. */
  slow: boolean;
}

export const NO_HITS: SearchHits = {
  conversations: [],
  messages: [],
  drafts: [],
  hasMoreMessages: false,
  loadingMoreMessages: false,
};

export const INITIAL_SEARCH_STATE: SearchState = {
  query: "",
  filters: DEFAULT_SEARCH_FILTERS,
  includeArchived: false,
  marked: null,
  media: false,
  status: "idle",
  slow: false,
  ...NO_HITS,
};

const LIMITS: Record<SearchEntityType, number> = {
  conversation_title: CONVERSATION_RESULT_LIMIT,
  message_text: MESSAGE_RESULT_PAGE,
  draft_text: DRAFT_RESULT_LIMIT,
};

/** A mark or the media mode lists something even without a query. */
export function hasSubject({ query, marked, media }: SearchTerms): boolean {
  return query.trim() !== "" || marked !== null || media;
}

export function typeCount({ filters }: SearchTerms): number {
  return SEARCH_ENTITY_TYPES.filter((type) => filters[type]).length;
}

export function hitCount({
  conversations,
  messages,
  drafts,
}: Omit<SearchHits, `${string}MoreMessages`>): number {
  return conversations.length + messages.length + drafts.length;
}

/** Titles and drafts carry neither marks nor media. */
export function asksFor({ filters, marked, media }: SearchTerms, type: SearchEntityType): boolean {
  return filters[type] && (type === "message_text" || (marked === null && !media));
}

export function requestFor(
  { includeArchived, marked, media }: SearchTerms,
  type: SearchEntityType,
): SearchOptions {
  return {
    entityTypes: [type],
    includeArchived,
    limit: LIMITS[type],
    ...(marked && { marked }),
    ...(media && { media: "visual" }),
  };
}

/** A key of its own for each hit. The document isn't enough: a duplicated conversation shares its attachments. */
export function hitKey({ messageId, documentId }: SearchResult): string {
  return `${messageId}/${documentId}`;
}

/** The hits, followed by those of the page that aren't among them yet. */
export function withPage(hits: readonly SearchResult[], page: readonly SearchResult[]): SearchResult[] {
  const known = new Set(hits.map(hitKey));
  return [...hits, ...page.filter((hit) => !known.has(hitKey(hit)))];
}
