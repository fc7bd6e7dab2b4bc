import { rebuildSearchIndex } from "@/database";
import type { ConversationSearchFilter } from "@/domain";
import { type RepositoryContext, withTransaction } from "../context";
import { describeHits, findInConversation } from "./conversationSearch";
import { searchMedia } from "./mediaSearch";
import type { ConversationSearchOptions, SearchOptions } from "./records";
import { searchLimit } from "./statement";
import { searchTexts } from "./textSearch";

export function createSearchRepository(ctx: RepositoryContext) {
  const { driver } = ctx;
  return {
    /** One page of results; the cursor of the last one leads to the next. Any text is a valid query. */
    searchGlobal: (query: string, options: SearchOptions = {}) =>
      options.media
        ? searchMedia(driver, query, options.media, options)
        : searchTexts(driver, query, options),

    /** All hits in one conversation; `searchConversation` tells what to show of them, some at a time. */
    findInConversation: (conversationId: string, query: string, filter: ConversationSearchFilter) =>
      findInConversation(driver, conversationId, query, filter),

    async searchConversation(
      conversationId: string,
      query: string,
      { filter = "all", limit, hits }: ConversationSearchOptions = {},
    ) {
      const found = hits ?? (await findInConversation(driver, conversationId, query, filter));
      return describeHits(driver, query, hits ? found : found.slice(0, searchLimit(limit)));
    },

    /** Builds the index anew from the stored rows; a failure leaves the old one in place. */
    rebuildIndex: () => withTransaction(ctx, ({ driver }) => rebuildSearchIndex(driver)),
  };
}
