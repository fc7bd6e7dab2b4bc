import type { SqlDriver, TransactionScope } from "@/database";
import { resolveTypedSyntax } from "@/domain";
import { createRepositoryContext } from "../context";
import { createMembers } from "../members";
import type { SendMessageInput } from "../messages/types";
import type { SeededRandom } from "./seededRandom";

export type BackdatedCommands = ReturnType<typeof createBackdatedCommands>;

type Link = Pick<SendMessageInput, "replyToMessageId" | "continueFromMessageId">;

/**
 * The public commands, on a clock that can be set into the past. Use them only while the database holds a
 * transaction open: they make no savepoints (each would flush the full-text index) and announce nothing.
 */
export function createBackdatedCommands(driver: SqlDriver, localUserId: string, random: SeededRandom) {
  let time = 0;
  const scope: TransactionScope = {
    driver,
    inTransaction: true,
    run: (body) => body(scope),
    takeTurn: (body) => body(scope),
    afterCommit() {},
  };
  const services = { localUserId, ids: { create: random.uuid }, clock: { earliest: 0, now: () => time++ } };
  const commands = createMembers(createRepositoryContext(scope, services, () => {}));

  return {
    ...commands,

    setTime(timeMs: number) {
      time = Math.round(timeMs);
    },

    async begin(title: string | null): Promise<string> {
      return (await commands.conversations.createConversation({ title })).id;
    },

    /** Sends a text as the composer would, with its typed syntax resolved. */
    async type(conversationId: string, typed: string, link: Link = {}): Promise<string> {
      return (await commands.sendMessage({ conversationId, ...resolveTypedSyntax(typed, []), ...link })).id;
    },

    async mark(messageId: string, kind: "favorite" | "pin") {
      await commands.marks.setMessageMark(messageId, kind, true);
    },

    async tag(conversationId: string, name: string, color: string) {
      const known = (await commands.plan.listTags()).find((tag) => tag.name === name);
      const tag = known ?? (await commands.plan.createTag(name, color));
      if (typeof tag !== "string") await commands.plan.toggleTag(conversationId, tag.id);
    },
  };
}
