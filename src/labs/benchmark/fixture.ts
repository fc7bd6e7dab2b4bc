export const TIMELINE_BENCHMARK_CONVERSATION_ID = "timeline-benchmark-10k-v1";
export const TIMELINE_BENCHMARK_TITLE = "Timeline Benchmark — 10k";
export const TIMELINE_BENCHMARK_START_AT = 1_700_000_000_000;
export const TIMELINE_BENCHMARK_MIDDLE_MESSAGE_ID = "timeline-fixture-05000";
export const TIMELINE_FIXTURE_MESSAGE_COUNT = 10_000;

/** The message's place in the fixture; null for one that isn't of it. */
function fixtureIndex(messageId: string): number | null {
  const digits = /^timeline-fixture-(\d{5})$/.exec(messageId)?.[1];
  return digits === undefined ? null : Number(digits);
}

/** Counts the messages that a walk or a visit meets. */
export function createTally() {
  const tally = {
    ids: new Set<string>(),
    indices: new Set<number>(),
    duplicates: 0,
    unexpected: 0,
    add(messages: readonly { id: string }[]) {
      for (const { id } of messages) {
        if (tally.ids.has(id)) tally.duplicates += 1;
        tally.ids.add(id);
        const index = fixtureIndex(id);
        if (index === null) tally.unexpected += 1;
        else tally.indices.add(index);
      }
    },
  };
  return tally;
}

/** The holes between the smallest and the largest index, not the way to the fixture's ends. */
export function calculateObservedGaps(indices: ReadonlySet<number>): number {
  return indices.size < 2 ? 0 : Math.max(...indices) - Math.min(...indices) + 1 - indices.size;
}
