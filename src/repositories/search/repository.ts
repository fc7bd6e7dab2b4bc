import { rebuildSearchIndex } from "@/database";
import { type RepositoryContext, withTransaction } from "../context";
import { searchConversation } from "./conversationSearch";
import { searchMedia } from "./mediaSearch";
import type { ConversationSearchOptions, SearchOptions } from "./records";
import { searchTexts } from "./textSearch";

export function createSearchRepository(ctx: RepositoryContext) {
  const { driver } = ctx;
  return {
    /** One page of results; the cursor of the last one leads to the next. Any text is a valid query. */
    searchGlobal: (query: string, options: SearchOptions = {}) =>
      options.media
        ? searchMedia(driver, query, options.media, options)
        : searchTexts(driver, query, options),

    searchConversation: (conversationId: string, query: string, options: ConversationSearchOptions = {}) =>
      searchConversation(driver, conversationId, query, options),

    /** Builds the index anew from the stored rows; a failure leaves the old one in place. */
    rebuildIndex: () => withTransaction(ctx, ({ driver }) => rebuildSearchIndex(driver)),
  };
}
