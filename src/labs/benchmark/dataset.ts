/*
 * Fills the benchmark's conversation through the development part of the database client and
 * proves by reading it back that the fixture is whole. Preparation ends in the same check that can
 * be run alone, so its result is the integrity of what was really stored. Progress, duration and
 * integrity are published to the metrics module on the way.
 */
import { monotonicNow } from "@/platform/idle";
import type { DatabaseClient, MessageRepository } from "@/repositories/client";
import {
  TIMELINE_FIXTURE_MESSAGE_COUNT as COUNT,
  createTally,
  TIMELINE_BENCHMARK_CONVERSATION_ID as ID,
  TIMELINE_BENCHMARK_START_AT,
  TIMELINE_BENCHMARK_TITLE,
} from "./fixture";
import { publish, type TimelineBenchmarkIntegrity } from "./metrics";

const PAGE_SIZE = 50;

/** Reads the whole conversation backwards, page by page, and publishes what is missing, doubled or foreign. */
export async function verifyTimelineBenchmarkDataset(
  messages: Pick<MessageRepository, "getLatestMessages" | "getMessagesBefore">,
): Promise<TimelineBenchmarkIntegrity> {
  const startedAt = monotonicNow();
  const tally = createTally();
  let page = await messages.getLatestMessages(ID, PAGE_SIZE);
  // The first message of a page has to be its oldest, because it becomes the cursor for the page
  // before it. An empty page ends the walk, and so does an empty conversation at once.
  while (page[0]) {
    tally.add(page);
    page = await messages.getMessagesBefore(ID, { createdAt: page[0].createdAt, id: page[0].id }, PAGE_SIZE);
  }
  const { duplicates, unexpected } = tally;
  const total = tally.ids.size;
  // Five digits allow indices beyond the fixture. With 9,999 proper messages and one of index
  // 10000 the total would be right, and without the filter the gap would be hidden and the check
  // would pass.
  const gaps = COUNT - [...tally.indices].filter((index) => index < COUNT).length;
  const pass = total === COUNT && duplicates + gaps + unexpected === 0;
  const integrity = { total, duplicates, gaps, unexpected, durationMs: monotonicNow() - startedAt, pass };
  publish({ integrity });
  return integrity;
}

/** Creates or completes the conversation, its messages in one transaction, and then checks it. */
export async function prepareTimelineBenchmark(
  database: DatabaseClient,
  onProgress: (done: number, count: number) => void,
): Promise<TimelineBenchmarkIntegrity> {
  const { conversations, development } = database;
  // Thrown before anything is read or written, so other builds leave the database as it was.
  if (!development) throw new Error("the benchmark needs a build for development");
  const startedAt = monotonicNow();
  const fresh = (await conversations.getConversation(ID)) === null;
  if (fresh) {
    // One millisecond before the start time given to the writer.
    const createdAt = TIMELINE_BENCHMARK_START_AT - 1;
    await conversations.createConversation({ id: ID, title: TIMELINE_BENCHMARK_TITLE, createdAt });
  }
  // Has to be registered before the write starts, or its reports would be missed.
  development.onProgress((seedProgress) => {
    publish({ seedProgress });
    onProgress(seedProgress, COUNT);
  });
  await development.writeTimelineFixture(
    { conversationId: ID, count: COUNT, startAt: TIMELINE_BENCHMARK_START_AT },
    fresh,
  );
  // The duration covers the lookup, the creation and the write, but not the check that follows.
  publish({ seedDurationMs: monotonicNow() - startedAt, seedProgress: COUNT });
  onProgress(COUNT, COUNT);
  return verifyTimelineBenchmarkDataset(database.messages);
}
