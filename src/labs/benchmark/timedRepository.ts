/*
 * Wraps a timeline repository so that its four page reads publish their duration and what they
 * returned, while the answers pass through unchanged. The tally lives as long as the wrapper, so
 * one wrapper stands for one visit.
 */
import { monotonicNow } from "@/platform/idle";
import type { TimelineItem, TimelineProjectionRepository } from "@/repositories/client";
import { calculateObservedGaps, createTally } from "./fixture";
import { getTimelineBenchmarkMetrics, publish, UNOBSERVED } from "./metrics";

/** The same repository, whose reads of pages are timed and counted. Its first read begins a new observation. */
export function createBenchmarkTimelineRepository(
  repository: TimelineProjectionRepository,
): TimelineProjectionRepository {
  const tally = createTally();
  let begun = false;

  function timed<Args extends unknown[], Answer extends TimelineItem[] | { items: TimelineItem[] } | null>(
    read: (...args: Args) => Promise<Answer>,
    counter?: "olderPages" | "newerPages",
  ) {
    return async (...args: Args) => {
      // The flag is set before the read is awaited, so a second read that overlaps the first does
      // not reset the figures again.
      if (!begun) publish(UNOBSERVED);
      begun = true;
      const startedAt = monotonicNow();
      const answer = await read(...args);
      const ms = monotonicNow() - startedAt;
      // A null answer counts as no items, which gives an initial count of 0.
      const items: TimelineItem[] = Array.isArray(answer) ? answer : (answer?.items ?? []);
      tally.add(items.map((item) => item.message));
      publish({
        ...(counter
          ? { [counter]: getTimelineBenchmarkMetrics()[counter] + 1, lastPageQueryMs: ms }
          : { initialQueryMs: ms, initialCount: items.length }),
        observedMessages: tally.ids.size,
        observedDuplicates: tally.duplicates,
        observedGaps: calculateObservedGaps(tally.indices),
      });
      return answer;
    };
  }

  // The reads are passed on detached from their object, so they must not rely on "this".
  return {
    ...repository,
    getLatestItems: timed(repository.getLatestItems),
    getItemWindow: timed(repository.getItemWindow),
    getItemsBefore: timed(repository.getItemsBefore, "olderPages"),
    getItemsAfter: timed(repository.getItemsAfter, "newerPages"),
  };
}
