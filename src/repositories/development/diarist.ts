/*
 * Keeps a single conversation going, one message for each call of `write`. The state lives in the
 * closure: the id once the conversation has begun, whether a title is still due, and the latest
 * messages that a new one may answer, continue or combine. `write` supplies `finish`, which adds
 * the planted sentences, and `compose` applies it to the stored text but returns the bare text for
 * later use.
 */
import { resolveTypedSyntax, TAG_COLORS } from "@/domain";
import type { Dice } from "./dice";
import { note, sentences } from "./prose";
import type { Scribe } from "./scribe";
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
export function createDiarist(number: number, scribe: Scribe, dice: Dice) {
  const ownTopic = number === 0 ? null : (TOPICS[(number - 1) % TOPICS.length] as Topic);
  // Is 0 for numbers 1 to 8 and 1 for 9 to 16. The journal gets -1, which adds no ending either.
  const round = Math.floor((number - 1) / TOPICS.length);
  const ending = round > 0 ? `: ${TITLE_ENDINGS[(round - 1) % TITLE_ENDINGS.length]}` : "";
  const title = ownTopic ? ownTopic.title + ending : "Journal";

  let conversationId: string | undefined;
  let awaitsTitle = number % 4 === 2;
  let recent: Written[] = [];

  async function begin(): Promise<string> {
    const id = await scribe.begin(awaitsTitle ? null : title);
    if (number < 2) await scribe.conversations.pinConversation(id);
    // The journal has no topic of its own, so it gets no tag and skips this throw.
    if (ownTopic && dice.chance(0.6)) await scribe.tag(id, ...ownTopic.tag);
    if (dice.chance(0.4)) await scribe.plan.setAvatarColor(id, dice.pick(TAG_COLORS));
    return id;
  }

  async function compose(
    conversationId: string,
    topic: Topic,
    finish: (typed: string) => string,
  ): Promise<Written> {
    const roll = dice.between(1, 100);
    // Filtering after the slice means that two neighbours must both qualify; a lone note further
    // back isn't brought in.
    const lastTwo = recent.slice(-2).filter((message) => message.standsAlone);
    if (roll <= 2 && lastTwo.length === 2) {
      recent = recent.slice(0, -2);
      const typed = lastTwo.map((message) => message.typed).join("\n\n");
      const sourceMessageIds = lastTwo.map((message) => message.id);
      const mode = dice.pick(["keep", "collapse"] as const);
      const { message } = await scribe.mergeMessages({
        conversationId,
        sourceMessageIds,
        text: finish(typed),
        mode,
      });
      return { id: message.id, typed, standsAlone: false };
    }
    if (roll <= 16 && recent.length > 0) {
      const target = dice.pick(recent);
      target.standsAlone = false;
      // Rolls up to 10 reply and 11 to 16 continue. `sentences` returns an array, which reads well
      // in the template only because it holds one entry.
      const [typed, link] =
        roll <= 10
          ? [dice.pick(REPLIES), { replyToMessageId: target.id }]
          : [
              `${dice.pick(CONTINUATIONS)} ${sentences(topic, 1, dice)}`,
              { continueFromMessageId: target.id },
            ];
      return { id: await scribe.type(conversationId, finish(typed), link), typed, standsAlone: false };
    }
    const typed = note(topic, dice);
    const id = await scribe.type(conversationId, finish(typed));
    if (dice.chance(0.03)) {
      const amended = `${finish(typed)}\n${dice.pick(REPLIES)}`;
      await scribe.editMessage({ messageId: id, ...resolveTypedSyntax(amended, []) });
    }
    return { id, typed, standsAlone: true };
  }

  return {
    /** The conversation's id; it begins with the first call. */
    async open(): Promise<string> {
      // Wait for one call before making the next: two at once would both find no id and begin two
      // conversations.
      conversationId ??= await begin();
      return conversationId;
    },

    /** Adds exactly one message, which ends with the planted sentences. */
    async write(planted: string): Promise<void> {
      const id = await this.open();
      // Text of several lines gets the planted sentences on a new line, since on the same line
      // they would spoil a closing code fence or run into a link.
      const finish = (typed: string) =>
        planted ? typed + (typed.includes("\n") ? "\n" : " ") + planted : typed;
      const message = await compose(id, ownTopic ?? dice.pick(TOPICS), finish);
      recent = [...recent.slice(1 - RECENT_MESSAGES), message];

      if (dice.chance(0.015)) await scribe.mark(message.id, "favorite");
      if (dice.chance(0.004)) await scribe.mark(message.id, "pin");
      // By now the second message is in `recent`. A conversation that gets just one stays
      // untitled.
      if (awaitsTitle && recent.length > 1) {
        awaitsTitle = false;
        await scribe.conversations.renameConversation(id, title);
      }
    },
  };
}
