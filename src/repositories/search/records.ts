import type { AssetKind, ConversationSearchFilter, SearchEntityType, SearchMediaScope } from "@/domain";
import type { Asset } from "../assets/records";
import type { FocusDraftKind, MediaPreview } from "../records/types";

export interface SearchCursor {
  /** The full-text rank, smaller is better; 0 for a search without words. Of an attachment, its place in the message. */
  rank: number;
  updatedAt: number;
  documentId: string;
}

export interface SearchOptions {
  entityTypes?: readonly SearchEntityType[];
  /** Only messages with this mark; a blank query then lists them. */
  marked?: "favorite" | "pin";
  /** Only this conversation, archived or not. */
  conversationId?: string;
  includeArchived?: boolean;
  /** That of the last result of the page before. */
  cursor?: SearchCursor | null;
  limit?: number;
  /** Finds attachments in place of texts. */
  media?: SearchMediaScope;
}

export interface SearchResult {
  /** No key for a list of media: a duplicated conversation shares its attachments with the original. */
  documentId: string;
  entityType: SearchEntityType;
  conversationId: string;
  conversationTitle: string | null;
  conversationArchived: boolean;
  /** For a draft the message that it answers, if any. */
  messageId: string | null;
  /** How a draft answers that message. */
  focusKind?: FocusDraftKind;
  /** Matches stand between `SEARCH_MATCH_START` and `SEARCH_MATCH_END`; "…" marks a cut. */
  snippet: string;
  timestamp: number;
  updatedAt: number;
  cursor: SearchCursor;
  /** The combined message in which this one is hidden. */
  collapsedIntoMessageId: string | null;
  media?: { assetId: string; kind: AssetKind; name: string; asset: Asset };
  /** Only in a list of marked messages: what a message holds beside its text, or in place of it. */
  attachments?: MediaPreview;
}

/** A hit in one conversation, without what a list shows of it. */
export interface ConversationHit {
  messageId: string;
  /** The attachment, for a filter that finds these. */
  assetId?: string;
  /** The message's first link, for the filter that finds these. */
  link?: string;
}

export interface ConversationSearchOptions {
  filter?: ConversationSearchFilter;
  limit?: number;
  /** Answers just these, as `findInConversation` has found them for the same query. */
  hits?: readonly ConversationHit[];
}

export interface ConversationSearchItem {
  id: string;
  messageId: string;
  snippet: string;
  timestamp: number;
  assetIds: string[];
  link: string | null;
}
