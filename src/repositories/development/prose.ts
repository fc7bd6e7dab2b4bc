/*
 * Turns the material of a topic into the text of single messages, with their syntax still as
 * typed. `note` picks a form by one roll and fills it from shuffled sentences or items, while
 * `plantedSentences` separately decides by position which messages carry the two words that
 * searches can count on.
 */
import type { SeededRandom } from "./seededRandom";
import { CODE, EMOJI, MUSINGS, QUOTES, type Topic } from "./topics";

/** Stands in every third message. */
export const COMMON_WORD = "today";

/** Stands in `RARE_WORD_MESSAGES` messages, evenly spread. */
export const RARE_WORD = "kingfisher";
const RARE_WORD_MESSAGES = 30;

/**
 * Each entry must contain the common word, or the count of messages that hold it falls short. The
 * same goes for the rare list.
 */
const WITH_COMMON_WORD = [
  "Enough for today.",
  "Not today, though.",
  "That was today's small discovery.",
  "Today it finally made sense.",
  "Came up again today.",
  "Must decide today.",
  "Talked it over at lunch today.",
  "No time for more today.",
  "Today I'm fairly sure of it.",
];

const WITH_RARE_WORD = ["Saw the kingfisher again.", "A kingfisher at the weir, just a blue streak."];

/** The sentences that the message with this number must carry; often none. */
export function plantedSentences(index: number, total: number, random: SeededRandom): string {
  // Counts the rare messages due among the first `count`; a message gets one where this number
  // rises. With 1200 in total that is index 39, 79 and so on to 1199. With fewer than 30 it rises
  // at each message.
  const rareSoFar = (count: number) => Math.floor((count * RARE_WORD_MESSAGES) / total);
  const sentences = [];
  if (index % 3 === 2) sentences.push(random.pick(WITH_COMMON_WORD));
  if (rareSoFar(index + 1) > rareSoFar(index)) sentences.push(random.pick(WITH_RARE_WORD));
  return sentences.join(" ");
}

/**
 * One time in five the musings replace the topic's own sentences. No sentence repeats within a
 * call, and a count beyond the supply gives fewer.
 */
export function sentences(topic: Topic, count: number, random: SeededRandom): string[] {
  return random.shuffled(random.chance(0.2) ? MUSINGS : topic.sentences).slice(0, count);
}

function list(topic: Topic, random: SeededRandom): string {
  const numbered = random.chance(0.3);
  const items = random.shuffled(topic.items).slice(0, random.between(3, 6));
  return items.map((item, index) => `${numbered ? `${index + 1}.` : "-"} ${item}`).join("\n");
}

/**
 * At least six sentences, so the second paragraph gets three or more.
 */
function essay(topic: Topic, random: SeededRandom): string {
  const all = sentences(topic, random.between(6, 10), random);
  return `${all.slice(0, 3).join(" ")}\n\n${all.slice(3).join(" ")}`;
}

/** A note as it would be typed, syntax included; mostly a line or two. */
export function note(topic: Topic, random: SeededRandom): string {
  const some = (count: number) => sentences(topic, count, random).join(" ");
  // Each limit below includes the ones before it: 49 to 76 gives two or three sentences, 83 to 89
  // a list, and 98 to 100 just emoji.
  const roll = random.between(1, 100);
  if (roll <= 48) return some(1);
  if (roll <= 76) return some(random.between(2, 3));
  if (roll <= 82) return essay(topic, random);
  if (roll <= 89) return `## ${topic.listTitle}\n${list(topic, random)}`;
  if (roll <= 93) return `${some(1)}\n${topic.link}`;
  if (roll <= 95) return `> ${random.pick(QUOTES)}\n${some(1)}`;
  if (roll <= 97) return `Keep this:\n\`\`\`\n${random.pick(CODE)}\n\`\`\``;
  return random.pick(EMOJI);
}
