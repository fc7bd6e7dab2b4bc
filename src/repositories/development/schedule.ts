import type { SeededRandom } from "./seededRandom";

const HOUR_MS = 3_600_000;
const RISING_HOUR = 7;
const WAKING_MS = 16 * HOUR_MS;
const MESSAGES_PER_DAY = 35;
const FEWEST_DAYS = 60;
const LONGEST_PAUSE = 100_000 / WAKING_MS;

/** When a message is written, and in which conversation. */
export interface Slot {
  conversation: number;
  timeMs: number;
}

/** The local time of day `hour`, on the day that lies `days` after that of `nowMs`. */
export function timeOnDay(nowMs: number, days: number, hour: number): number {
  const date = new Date(nowMs);
  date.setDate(date.getDate() + days);
  return date.setHours(0, 0, 0, 0) + hour * HOUR_MS;
}

/** The first conversation takes half; of the others each gets one, and the early ones most of the rest. */
function sizesOf(messages: number, conversations: number, random: SeededRandom): number[] {
  if (conversations === 1) return [messages];
  const half = Math.ceil(messages / 2);
  const sizes = new Array<number>(conversations - 1).fill(0);
  for (let count = 0; count < messages - half; count++) {
    const index = count < sizes.length ? count : Math.floor(random.next() ** 2 * sizes.length);
    sizes[index] = (sizes[index] ?? 0) + 1;
  }
  return [half, ...sizes];
}

function* sittingsOf(size: number, conversation: number, random: SeededRandom) {
  for (let left = size; left > 0; ) {
    const length = Math.min(left, random.between(1, 6));
    left -= length;
    yield { conversation, length };
  }
}

/** Short sittings in the waking hours of the days up to now, oldest first. */
export function scheduleMessages(
  messages: number,
  conversations: number,
  nowMs: number,
  random: SeededRandom,
): Slot[] {
  const sittings = random.shuffled(
    sizesOf(messages, conversations, random).flatMap((size, index) => [...sittingsOf(size, index, random)]),
  );
  // Positions count waking days: 0 is this morning, -0.5 the middle of yesterday.
  const end = Math.min(1, Math.max(0, (nowMs - timeOnDay(nowMs, 0, RISING_HOUR)) / WAKING_MS));
  const room = Math.max(FEWEST_DAYS, messages / MESSAGES_PER_DAY) / sittings.length;

  return sittings.flatMap(({ conversation, length }, index) => {
    let position = end - (sittings.length - index - random.next() / 2) * room;
    return Array.from({ length }, () => {
      position += Math.min(LONGEST_PAUSE, room / 2 / length) * (0.2 + 0.7 * random.next());
      const day = Math.floor(position);
      return { conversation, timeMs: timeOnDay(nowMs, day, RISING_HOUR) + (position - day) * WAKING_MS };
    });
  });
}
