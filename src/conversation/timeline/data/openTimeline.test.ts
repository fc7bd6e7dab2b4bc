/*
 * Makes 100 rounds of random changes and compares the rows of an open timeline with a fresh read
 * after each round. Changes go through the database; the events they leave behind are handed to
 * the timeline without waiting, so its reads overlap with later changes. Only at the end of a
 * round are all handlers awaited, because the rows need to match only once everything is handled.
 */
import { expect, test } from "vitest";
import type { MessageWithRelation } from "@/repositories/client";
import { openTestConversation } from "@/testing/conversation";
import { createRandom } from "@/testing/random";
import { createTimelineItems } from "./timelineItems";
import { toTimelineRow } from "./timelineRow";

test("through random changes that come together an open timeline shows what a fresh load would", async () => {
  const notebook = await openTestConversation();
  const { db, driver, clock, conversationId, events, send, reply, carryOn, remove, register } = notebook;
  const { id: elsewhere } = await db.conversations.createConversation({ title: "Elsewhere" });
  const random = createRandom(1);

  /** One of the newest, also of those that show only inside another one's row. */
  async function someMessage() {
    const newest = await driver.getAllAsync<{ id: string }>(
      `SELECT id FROM messages WHERE conversation_id = ? AND deleted_at_ms IS NULL
       ORDER BY created_at_ms DESC LIMIT 15`,
      [conversationId],
    );
    return (await db.messages.getMessage(random.pick(newest).id)) as MessageWithRelation;
  }

  const changes: ((message: MessageWithRelation) => unknown)[] = [
    () => send("note"),
    async () => send("", { assetIds: [(await register("image")).id] }),
    reply,
    carryOn,
    async (message) => carryOn(await carryOn(message)),
    ({ id }) => db.editMessage({ messageId: id, text: `edited at ${clock.now()}` }),
    remove,
    ({ id }) => db.deleteMessages({ conversationId, messageIds: [id] }),
    ({ id }) => db.marks.setMessageMark(id, "pin", random.chance(0.5)),
    async (message) => {
      // Both picks can be the same message, so the ids go through a Set and a merge needs two
      // different ones. Messages that are already part of a merge are left out.
      const sources = [message, await someMessage()].filter(({ mergedInto }) => !mergedInto);
      const sourceMessageIds = [...new Set(sources.map(({ id }) => id))];
      const mode = random.pick(["keep", "collapse"] as const);
      if (sourceMessageIds.length === 2)
        await db.mergeMessages({ conversationId, sourceMessageIds, text: "all", mode });
    },
    ({ merge }) => merge && db.undoMerge({ mergeId: merge.mergeId }),
    ({ id, relation, continuation }) => {
      const link = relation ?? continuation;
      return (
        link &&
        db.undoMessageRelation({
          conversationId,
          sourceMessageId: id,
          relationType: link.type,
          expectedTargetMessageId: link.targetMessageId,
        })
      );
    },
    async ({ id }) => {
      await db.moveMessage({ messageId: id, destinationConversationId: elsewhere });
      clock.advance();
      // Back before the timeline has handled the event of the first move.
      if (random.chance(0.8))
        await db.moveMessage({ messageId: id, destinationConversationId: conversationId });
    },
  ];

  for (let count = 0; count < 15; count++) await send("first");
  const items = createTimelineItems({ repository: db.timeline, conversationId, localUserId: db.localUserId });
  await items.retry();
  // The loaded rows already contain the 15 messages, so their events are dropped. The array is
  // emptied in place because later events arrive in the same one.
  events.length = 0;
  for (let step = 1; step <= 100; step++) {
    const handled: Promise<void>[] = [];
    // The bound is drawn anew before each pass, so every further change in a round is less likely
    // than the one before.
    for (let count = 0; count <= random.below(5); count++) {
      await random.pick(changes)(await someMessage());
      // Collected rather than awaited: the next change may be written while the timeline still
      // reads after this one.
      handled.push(...events.splice(0).map(items.handleEvent));
    }
    await Promise.all(handled);
    // Far more than a page, since appended rows can take the open timeline past its first 50.
    const fresh = await db.timeline.getLatestItems(conversationId, 1000);
    expect(items.store.getSnapshot().rows, `after step ${step}`).toEqual(
      fresh.map((item) => toTimelineRow(item, db.localUserId)),
    );
  }
});
