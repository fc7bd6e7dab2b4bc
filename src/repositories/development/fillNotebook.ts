import { type SqlDriver, systemClock } from "@/database";
import { giveWay } from "@/platform/timers";
import type { OrvellineDatabase } from "../open";
import { createBackdatedCommands } from "./backdatedCommands";
import { createConversationFiller } from "./conversationFiller";
import { COMMON_WORD, plantedSentences, RARE_WORD } from "./prose";
import { scheduleMessages } from "./schedule";
import { createSeededRandom } from "./seededRandom";
import { writeShowcase } from "./showcase";

const MESSAGES_PER_TRANSACTION = 1000;

export interface FillOptions {
  /** Exactly this many, combined ones included; 300 when absent. */
  messages?: number;
  /** Exactly this many, none archived or in the trash; 9 when absent. */
  conversations?: number;
  /** Adds four small hand-written conversations on top of those numbers, unless false. */
  showcase?: boolean;
  /** Where the story ends. The same options give the same rows in the same notebook. */
  now?: number;
}

export interface FilledNotebook {
  /** The first one holds half of all messages. */
  conversationIds: string[];
  showcaseConversationId: string | null;
  /** Stands in exactly 30 messages (in all, if there are fewer). */
  rareWord: string;
  /** Stands in every third message. */
  commonWord: string;
}

/** Adds believable notes, written by the public commands over the days up to now. */
export async function fillNotebook(
  db: OrvellineDatabase,
  driver: SqlDriver,
  { messages = 300, conversations = 9, showcase = true, now = systemClock.now() }: FillOptions,
): Promise<FilledNotebook> {
  // Seeded by what is there, so that a second fill doesn't repeat the ids of the first.
  const present = await driver.getFirstAsync<{ last: number | null }>(
    "SELECT MAX(rowid) AS last FROM conversations",
  );
  const random = createSeededRandom(present?.last ?? 0);
  const commands = createBackdatedCommands(driver, db.localUserId, random);
  const fillers = Array.from({ length: conversations }, (_, number) =>
    createConversationFiller(number, commands, random),
  );
  const slots = scheduleMessages(messages, conversations, now, random);

  for (let start = 0; start < slots.length; start += MESSAGES_PER_TRANSACTION) {
    await db.transaction(async () => {
      for (const [offset, slot] of slots.slice(start, start + MESSAGES_PER_TRANSACTION).entries()) {
        commands.setTime(slot.timeMs);
        await fillers[slot.conversation]?.write(plantedSentences(start + offset, slots.length, random));
      }
    });
    await giveWay();
  }

  const conversationIds: string[] = [];
  const showcaseIds = await db.transaction(async () => {
    commands.setTime(slots.at(-1)?.timeMs ?? now);
    for (const filler of fillers) conversationIds.push(await filler.open());
    return showcase ? writeShowcase(commands, now) : [];
  });
  // One event for each conversation: one for each message would flood the page.
  for (const conversationId of [...conversationIds, ...showcaseIds]) {
    db.events.emit({ type: "conversation.created", conversationId });
  }
  return {
    conversationIds,
    showcaseConversationId: showcaseIds[0] ?? null,
    rareWord: RARE_WORD,
    commonWord: COMMON_WORD,
  };
}
