/*
 * Runs the fixture, the check and the timed repository against a test database and compares the
 * published metrics with counts worked out by hand. The steps of the first test build on each
 * other, because the metrics are shared by the whole module and each repository keeps its tally
 * from read to read. The second test covers the summary of durations by itself.
 */
import { expect, test, vi } from "vitest";
import { openRemoteDatabase } from "@/testing/remoteDatabase";
import { prepareTimelineBenchmark, verifyTimelineBenchmarkDataset } from "./dataset";
import { summarizeDurations } from "./durations";
import {
  TIMELINE_BENCHMARK_CONVERSATION_ID as ID,
  TIMELINE_BENCHMARK_MIDDLE_MESSAGE_ID as MIDDLE,
} from "./fixture";
import { getTimelineBenchmarkMetrics } from "./metrics";
import { createBenchmarkTimelineRepository } from "./timedRepository";

test("the fixture reads back whole, its visits are observed, and a second preparation revives nothing", async () => {
  const { db } = await openRemoteDatabase();
  const progress: number[] = [];
  expect(await prepareTimelineBenchmark(db, (done) => progress.push(done))).toMatchObject({
    total: 10_000,
    pass: true,
  });
  // The writer reports 100 times, first at 100 messages, and prepareTimelineBenchmark adds one
  // last call with the full count, which makes 101.
  expect([progress[0], progress.length]).toEqual([100, 101]);

  const getMessagesBefore = vi.fn(db.messages.getMessagesBefore);
  await verifyTimelineBenchmarkDataset({ ...db.messages, getMessagesBefore });
  // 10,000 messages make 200 pages of 50. The latest page comes from another method, so 199 calls
  // bring the rest and the 200th returns the empty page that ends the walk.
  expect(getMessagesBefore).toHaveBeenCalledTimes(200);

  const timeline = createBenchmarkTimelineRepository(db.timeline);
  const first = (await timeline.getItemWindow(MIDDLE, 25))?.items[0]?.message;
  if (first) await timeline.getItemsBefore(ID, first, 50);
  // The window holds 25 messages on either side of the middle one, 4975 to 5025, hence 51. The
  // older page adds 4925 to 4974, which makes 101 without a hole.
  expect(getTimelineBenchmarkMetrics()).toMatchObject({
    initialCount: 51,
    olderPages: 1,
    observedMessages: 101,
    observedGaps: 0,
  });
  await timeline.getLatestItems(ID, 50);
  await timeline.getLatestItems(ID, 10);
  // The latest 50 are 9950 to 9999, so 151 messages are known in the span from 4925 to 9999. That
  // span has 5,075 places, and 5,075 - 151 = 4,924 are holes. The ten read again are the
  // duplicates.
  expect(getTimelineBenchmarkMetrics()).toMatchObject({ observedDuplicates: 10, observedGaps: 4924 });
  await createBenchmarkTimelineRepository(db.timeline).getLatestItems(ID, 50);
  // A new repository's first read resets the figures of the visit, but not those of the
  // preparation.
  expect(getTimelineBenchmarkMetrics()).toMatchObject({
    olderPages: 0,
    observedGaps: 0,
    seedProgress: 10_000,
  });

  await db.messages.softDeleteMessage(MIDDLE);
  await db.sendMessage({ conversationId: ID, text: "Not of the fixture" });
  // One message is gone and one foreign message has come, so the total is 10,000 again. Only the
  // gap and the unexpected id make the check fail.
  expect(await prepareTimelineBenchmark(db, () => {})).toMatchObject({ gaps: 1, unexpected: 1, pass: false });
});

test("durations are summed up by metric, with the lower of two middle values", () => {
  const records = [30, 10].map((ms) => ({ kind: "duration" as const, metric: "open_ms", ms, facts: {} }));
  // Sorted, the values are 10 and 30, and index floor((2 - 1) / 2) = 0 picks 10. The last value
  // follows the order of recording, not of size.
  expect(summarizeDurations(records)).toEqual([
    { metric: "open_ms", count: 2, lastMs: 10, medianMs: 10, maxMs: 30 },
  ]);
});
