/*
 * Checks the timeline against random webs of links, merges and deletions, where seeds make each
 * run repeatable. One test pages through the whole conversation from both ends and compares the
 * items with the placements read message by message. The other undoes links one at a time and
 * compares the flow index with a full rebuild. Together they hold separate computations of the
 * same facts against each other.
 */
import { expect, test } from "vitest";
import { openTestConversation } from "@/testing/conversation";
import { createSeededRandom } from "../development/seededRandom";
import type { MessageWithRelation, RelationType } from "../records/types";
import { readPlacement, resolveTimelineAnchor } from "./placement";
import type { TimelineItem } from "./types";

const LINK_TYPES: RelationType[] = ["reply", "continuation"];

/** Links, merges and deletions at random. Some messages have both links, and many share one time. */
async function tangle(seed: number) {
  const notebook = await openTestConversation();
  const { db, driver, clock, conversationId } = notebook;
  const random = createSeededRandom(seed);
  const ids: string[] = [];
  // Picks from the last 8 messages, which keeps links close together so that they tangle. The pick
  // may be deleted or merged already.
  const recent = () => random.pick(ids.slice(-8));
  const read = async (id: string) => (await db.messages.getMessage(id)) as MessageWithRelation;
  for (let count = 0; count < 150; count++) {
    clock.advance(random.between(0, 1));
    // The random prefix makes id order differ from creation order, which matters where messages
    // share a time. The count keeps ids unique.
    const id = `${random.between(0, 99)}-${count}`;
    await db.messages.createMessage({ id, conversationId, authorId: db.localUserId, text: id });
    for (const type of LINK_TYPES) {
      // The first message has nothing to link to. Each later one gets each type of link with a
      // chance of 40%, written straight to the table.
      if (count === 0 || random.chance(0.6)) continue;
      await driver.runAsync(
        `INSERT INTO message_relations (id, source_message_id, target_message_id, relation_type, created_at_ms)
         VALUES (?1 || ?3, ?1, ?2, ?3, 0)`,
        [id, recent(), type],
      );
    }
    // Added after the links are made, so a message can't link to itself.
    ids.push(id);
    if (random.chance(0.1)) await db.deleteMessage({ messageId: recent() });
    const sources = [await read(recent()), await read(recent())];
    // Two picks can be the same message; the Set then holds one id and no merge is tried.
    const free = new Set(sources.filter((one) => !one.deletedAt && !one.mergedInto).map((one) => one.id));
    if (free.size === 2 && random.chance(0.15)) {
      const mode = random.pick(["keep", "collapse"] as const);
      await db.mergeMessages({ conversationId, sourceMessageIds: [...free], text: "both", mode });
      // The merge creates a message of its own, whose id is read back through one of the sources.
      ids.push((await read([...free][0] as string)).mergedInto?.destinationMessageId as string);
    }
  }
  return { ...notebook, ids, read };
}

test.each([1, 2, 3])(
  "pages in both directions hold each message without a container once (seed %i)",
  async (seed) => {
    const { db, driver, conversationId, ids } = await tangle(seed);
    const backward: TimelineItem[] = [];
    // Pages run oldest first, so `page[0]` is the cursor for the next older page, and the loop
    // ends at an empty one.
    for (let page = await db.timeline.getLatestItems(conversationId, 7); page[0]; ) {
      backward.unshift(...page);
      page = await db.timeline.getItemsBefore(conversationId, page[0].cursor, 7);
    }
    const forward: TimelineItem[] = [];
    for (let page: TimelineItem[] | undefined; page?.length !== 0; ) {
      // The first cursor lies before any message time, so the walk starts at the oldest item.
      const cursor = forward.at(-1)?.cursor ?? { createdAt: Number.MIN_SAFE_INTEGER, id: "" };
      page = await db.timeline.getItemsAfter(conversationId, cursor, 7);
      forward.push(...page);
    }
    expect(forward).toEqual(backward);

    const keys = forward.map((item) => item.key);
    const standing: string[] = [];
    for (const id of ids) {
      const placement = await readPlacement(driver, id);
      if (placement.status !== "found" || placement.deleted) continue;
      if (placement.container === null) standing.push(id);
      // Each live message must lead to an item that the pages really hold, or to none.
      expect([...keys, null]).toContain(await resolveTimelineAnchor(driver, placement, id));
    }
    // The lists are sorted because creation order isn't item order. An item shown twice or missing
    // makes them differ.
    expect(keys.toSorted()).toEqual(standing.toSorted());
  },
);

test.each([4, 5])("every undone link leaves the flow index as a rebuild would (seed %i)", async (seed) => {
  const { db, driver, conversationId, ids, read } = await tangle(seed);
  const flowRows = () =>
    driver.getAllAsync("SELECT * FROM message_flow_index ORDER BY message_id, flow_kind");
  for (const [index, id] of ids.entries()) {
    const message = await read(id);
    // Even positions undo the relation and odd ones the continuation, so a message with both links
    // keeps the other.
    const link = index % 2 === 0 ? message.relation : message.continuation;
    if (!link || message.deletedAt) continue;
    await db.undoMessageRelation({
      conversationId,
      sourceMessageId: id,
      relationType: link.type,
      expectedTargetMessageId: link.targetMessageId,
    });
    const repaired = await flowRows();
    // The rebuild also gives the next round a fresh index, so a wrong repair shows at the link
    // that caused it.
    await db.flows.rebuildFlowIndex();
    expect(repaired).toEqual(await flowRows());
  }
});
