/*
 * Writes one conversation message by message. Each `write` opens the conversation, creating it on
 * the first call, lets `compose` choose between a plain note, a reply, a continuation and a
 * combined message, and remembers the result in `recent` for later links. The time isn't set here,
 * so the caller moves the clock of `commands` before each write. The fillers of a notebook draw
 * from one shared generator, so an added or reordered draw changes the text that follows.
 */
import { resolveTypedSyntax, TAG_COLORS } from "@/domain";
import type { BackdatedCommands } from "./backdatedCommands";
import { note, sentences } from "./prose";
import type { SeededRandom } from "./seededRandom";
import { CONTINUATIONS, REPLIES, TITLE_ENDINGS, TOPICS, type Topic } from "./topics";

const RECENT_MESSAGES = 8;

interface Written {
  id: string;
  /** Without the planted sentences, which a combined message must not repeat. */
  typed: string;
  /** Neither replies, continues nor is answered. */
  standsAlone: boolean;
}

/** Keeps one conversation as a person would. Number 0 is the journal, which is about everything. */
export function createConversationFiller(number: number, commands: BackdatedCommands, random: SeededRandom) {
  // Numbers from 1 on go round the topics. With eight topics, number 8 gets the last one and
  // number 9 the first again, then with round 1 and the ending "ideas".
  const ownTopic = number === 0 ? null : (TOPICS[(number - 1) % TOPICS.length] as Topic);
  const round = Math.floor((number - 1) / TOPICS.length);
  const ending = round > 0 ? `: ${TITLE_ENDINGS[(round - 1) % TITLE_ENDINGS.length]}` : "";
  const title = ownTopic ? ownTopic.title + ending : "Journal";

  let conversationId: string | undefined;
  // Numbers 2, 6, 10 and so on begin without a title and get it after their second message.
  let awaitsTitle = number % 4 === 2;
  let recent: Written[] = [];

  async function begin(): Promise<string> {
    const id = await commands.begin(awaitsTitle ? null : title);
    if (number < 2) await commands.conversations.pinConversation(id);
    if (ownTopic && random.chance(0.6)) await commands.tag(id, ...ownTopic.tag);
    if (random.chance(0.4)) await commands.plan.setAvatarColor(id, random.pick(TAG_COLORS));
    return id;
  }

  async function compose(
    conversationId: string,
    topic: Topic,
    finish: (typed: string) => string,
  ): Promise<Written> {
    const roll = random.between(1, 100);
    const lastTwo = recent.slice(-2).filter((message) => message.standsAlone);
    // A roll of 1 or 2 that finds no such pair falls through to a reply, or to a plain note while
    // `recent` is empty.
    if (roll <= 2 && lastTwo.length === 2) {
      // Both sources leave the window, so no later message links to one that was combined.
      recent = recent.slice(0, -2);
      const typed = lastTwo.map((message) => message.typed).join("\n\n");
      const sourceMessageIds = lastTwo.map((message) => message.id);
      const mode = random.pick(["keep", "collapse"] as const);
      const { message } = await commands.mergeMessages({
        conversationId,
        sourceMessageIds,
        text: finish(typed),
        mode,
      });
      return { id: message.id, typed, standsAlone: false };
    }
    if (roll <= 16 && recent.length > 0) {
      const target = random.pick(recent);
      // Changes the object that `recent` holds, which keeps an answered message from being
      // combined later.
      target.standsAlone = false;
      const [typed, link] =
        roll <= 10
          ? [random.pick(REPLIES), { replyToMessageId: target.id }]
          : [
              `${random.pick(CONTINUATIONS)} ${sentences(topic, 1, random)}`,
              { continueFromMessageId: target.id },
            ];
      return { id: await commands.type(conversationId, finish(typed), link), typed, standsAlone: false };
    }
    const typed = note(topic, random);
    const id = await commands.type(conversationId, finish(typed));
    if (random.chance(0.03)) {
      // Built on the finished text, so the edit keeps the planted sentences and their counts stay
      // right.
      const amended = `${finish(typed)}\n${random.pick(REPLIES)}`;
      await commands.editMessage({ messageId: id, ...resolveTypedSyntax(amended, []) });
    }
    return { id, typed, standsAlone: true };
  }

  return {
    /** The conversation's id; it begins with the first call. */
    async open(): Promise<string> {
      conversationId ??= await begin();
      return conversationId;
    },

    /** Adds exactly one message, which ends with the planted sentences. */
    async write(planted: string): Promise<void> {
      const id = await this.open();
      const finish = (typed: string) =>
        planted ? typed + (typed.includes("\n") ? "\n" : " ") + planted : typed;
      const message = await compose(id, ownTopic ?? random.pick(TOPICS), finish);
      // Keeps the last seven and adds the new one, which makes eight at most.
      recent = [...recent.slice(1 - RECENT_MESSAGES), message];

      if (random.chance(0.015)) await commands.mark(message.id, "favorite");
      if (random.chance(0.004)) await commands.mark(message.id, "pin");
      if (awaitsTitle && recent.length > 1) {
        awaitsTitle = false;
        await commands.conversations.renameConversation(id, title);
      }
    },
  };
}
