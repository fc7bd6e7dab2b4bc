/*
 * Writes a predictable run of messages for measuring the timeline. Id, text and time follow from
 * the index alone, given the same start, so a run can be repeated or completed. Both exported
 * functions share one loop and differ in whether they look for an existing message first.
 */
import type { MessageRepository } from "../messages/messageRepository";
import type { CreateMessageInput } from "../messages/types";

const PROGRESS_STEP = 100;

const TEXTS = [
  "A short thought.",
  "A medium thought that has enough words to wrap naturally inside a message bubble.",
  "A longer thought for timeline measurement. It keeps going across several lines so recycled cells exercise heterogeneous heights without introducing capabilities outside text messages.",
  "Emoji stay part of the thought ✨🧠🌱",
  "Unicode remains intact: café, ação, 日本語, العربية.",
];

export interface TimelineFixture {
  conversationId: string;
  count: number;
  /** When the first message was written; the others follow a millisecond apart. */
  startAt: number;
}

interface Seeding extends TimelineFixture {
  repository: Pick<MessageRepository, "createMessage" | "getMessage">;
  authorId: string;
  onProgress(done: number, count: number): void;
}

/**
 * Padded to five digits, as in `timeline-fixture-00042`. The conversation isn't part of it, so
 * fixtures for two conversations would have the same ids.
 */
const getTimelineFixtureMessageId = (index: number) => `timeline-fixture-${String(index).padStart(5, "0")}`;

function getTimelineFixtureMessageInput(index: number, { conversationId, authorId, startAt }: Seeding) {
  // The five texts take turns: index 7 gets the third.
  const text = TEXTS[index % TEXTS.length] as string;
  return {
    id: getTimelineFixtureMessageId(index),
    conversationId,
    authorId,
    createdAt: startAt + index,
    text,
  };
}

async function forEachMessage(
  seeding: Seeding,
  handle: (input: Required<CreateMessageInput>) => Promise<unknown>,
) {
  const { count, onProgress } = seeding;
  // One message at a time, in order; a failure ends the loop. A count of 250 reports 100, 200 and
  // 250, a count of 200 reports its end just once, and a count of 0 reports nothing.
  for (let done = 1; done <= count; done++) {
    await handle(getTimelineFixtureMessageInput(done - 1, seeding));
    if (done % PROGRESS_STEP === 0 || done === count) onProgress(done, count);
  }
}

/**
 * Skips the lookup, so it suits a conversation that has none of these messages yet.
 */
export function seedTimelineFixture(seeding: Seeding): Promise<void> {
  return forEachMessage(seeding, (input) => seeding.repository.createMessage(input));
}

/** Creates only the messages that have no row; a deleted one stays deleted. */
export function ensureTimelineFixture(seeding: Seeding): Promise<void> {
  const { repository } = seeding;
  return forEachMessage(
    seeding,
    async (input) => (await repository.getMessage(input.id)) ?? repository.createMessage(input),
  );
}
