import type { AssetKind } from "./assets";

export const SEARCH_ENTITY_TYPES = ["conversation_title", "message_text", "draft_text"] as const;
export type SearchEntityType = (typeof SEARCH_ENTITY_TYPES)[number];

export type SearchMediaScope = "visual" | "audio";
/** The scopes that are offered. */
export const SEARCH_MEDIA_SCOPES: readonly SearchMediaScope[] = ["visual"];
/** A scope without a kind finds nothing. */
export const SEARCH_MEDIA_KINDS: Readonly<Record<SearchMediaScope, readonly AssetKind[]>> = {
  visual: ["image", "gif", "video"],
  audio: [],
};

/** Private-use characters that bracket each match in a snippet. */
export const SEARCH_MATCH_START = "\uE000";
export const SEARCH_MATCH_END = "\uE001";

export const CONVERSATION_SEARCH_FILTERS = [
  "all",
  "photos",
  "videos",
  "links",
  "docs",
  "favorite",
  "pin",
] as const;
export type ConversationSearchFilter = (typeof CONVERSATION_SEARCH_FILTERS)[number];
