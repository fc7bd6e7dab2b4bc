/*
 * Answers questions about writing activity: counts by day, a summary of one day, the first
 * activity, and a conversation's totals and links. Day arguments are checked before the database
 * is asked, then the bounds are bound to prepared query strings and the rows are returned nearly
 * as they come. It keeps no state of its own and writes nothing.
 */
import { extractLinks } from "@/domain";
import type { RepositoryContext } from "../context";
import { assertContiguousDays, assertDay } from "../messages/messageDays";
import type { DayRange } from "../records/types";
import {
  CONVERSATION_TOTALS,
  DAY_CONVERSATIONS,
  DAY_COUNTS,
  DAY_COUNTS_OF_CONVERSATION,
  DAY_LINK_COUNTS,
  FIRST_ACTIVITY,
  FIRST_ACTIVITY_OF_CONVERSATION,
  MESSAGES_WITH_ADDRESSES,
} from "./queries";
import type {
  ActivityCounts,
  ActivityDaySummary,
  ActivityOptions,
  ConversationActivity,
  ConversationLink,
  ConversationTotals,
} from "./records";

/**
 * The largest limit a caller may ask for; the counts in a summary cover the conversations beyond
 * it too.
 */
const MAX_SUMMARY_CONVERSATIONS = 50;

type DayLinkCounts = Pick<ActivityDaySummary, "replies" | "continues" | "merges">;

export type ActivityRepository = ReturnType<typeof createActivityRepository>;

/** Counts of what was written. Deleted messages and conversations in the trash count nowhere. */
export function createActivityRepository({ driver }: RepositoryContext) {
  return {
    /** One entry for each of 1 to 31 contiguous days. */
    async getActivityDays(
      days: readonly DayRange[],
      { conversationId }: ActivityOptions = {},
    ): Promise<ActivityCounts[]> {
      assertContiguousDays(days, "activity");
      // All days travel as one JSON parameter, such as [[0,10],[10,20]], so one statement serves
      // any permitted number of them.
      const bounds = JSON.stringify(days.map((day) => [day.startInstant, day.endInstant]));
      // An empty id is falsy and so counts all conversations, as null does.
      return conversationId
        ? driver.getAllAsync(DAY_COUNTS_OF_CONVERSATION, [bounds, conversationId])
        : driver.getAllAsync(DAY_COUNTS, [bounds]);
    },

    async getActivityDaySummary(day: DayRange, limit = 5): Promise<ActivityDaySummary> {
      assertDay(day, "activity");
      // The integer check also refuses NaN and fractions, which slice would otherwise quietly
      // accept.
      if (!Number.isInteger(limit) || limit < 1 || limit > MAX_SUMMARY_CONVERSATIONS) {
        throw new RangeError("Invalid conversation limit");
      }
      const bounds = [day.startInstant, day.endInstant];
      const [links, conversations] = await Promise.all([
        driver.getFirstAsync<DayLinkCounts>(DAY_LINK_COUNTS, bounds),
        driver.getAllAsync<ConversationActivity>(DAY_CONVERSATIONS, bounds),
      ]);
      // The query returns every active conversation without a limit, so the sums and the count are
      // complete. Cutting the list before summing would lose activity: with 3 and 1 created and a
      // limit of 1, the total would be 3.
      return {
        created: conversations.reduce((sum, { created }) => sum + created, 0),
        edited: conversations.reduce((sum, { edited }) => sum + edited, 0),
        conversationCount: conversations.length,
        ...(links as DayLinkCounts),
        conversations: conversations.slice(0, limit),
      };
    },

    async getFirstActivityAt({ conversationId }: ActivityOptions = {}): Promise<number | null> {
      const first = conversationId
        ? await driver.getFirstAsync<{ at: number }>(FIRST_ACTIVITY_OF_CONVERSATION, [conversationId])
        : await driver.getFirstAsync<{ at: number }>(FIRST_ACTIVITY);
      // The query gives no row when nothing matches, and that becomes null.
      return first?.at ?? null;
    },

    async getConversationTotals(conversationId: string): Promise<ConversationTotals> {
      const totals = await driver.getFirstAsync<ConversationTotals>(CONVERSATION_TOTALS, [conversationId]);
      // The cast holds because an aggregate without grouping gives a row even for an unknown
      // conversation.
      return totals as ConversationTotals;
    },

    /** The links of the newest messages first; only texts that spell out "http://" or "https://" are read. */
    async getConversationLinks(conversationId: string): Promise<ConversationLink[]> {
      const messages = await driver.getAllAsync<{ messageId: string; text: string; createdAt: number }>(
        MESSAGES_WITH_ADDRESSES,
        [conversationId],
      );
      // One message can give several links or none; those of one message share its id and time.
      return messages.flatMap(({ messageId, text, createdAt }) =>
        extractLinks(text).map(({ url, host }) => ({ messageId, url, host, createdAt })),
      );
    },
  };
}
