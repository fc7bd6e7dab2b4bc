/*
 * Runs the timeline and navigation through a test conversation, with small hand-made cases for
 * replies, chains, merges, limits and deletion. Most tests build messages through the helpers,
 * then compare the list of items with the target that navigation gives for a message inside them.
 * The two views must agree: what has no item of its own must name the item that carries it.
 */
import { describe, expect, test } from "vitest";
import { openTestConversation } from "@/testing/conversation";
import { readPlacement } from "./placement";

async function setUp() {
  const notebook = await openTestConversation();
  const { db, conversationId } = notebook;
  const items = () => db.timeline.getLatestItems(conversationId, 50);
  return {
    ...notebook,
    items,
    // Gives strings such as "B reply-cluster", so one comparison covers order, text and kind.
    kinds: async () => (await items()).map((item) => `${item.message.text} ${item.kind}`),
    targetOf: (message: { id: string }) => db.navigation.resolveConversationTarget(message.id),
  };
}

describe("items and placement", () => {
  test("replies hang under their parent, and stand on their own once it is deleted", async () => {
    const { send, reply, remove, items, kinds, targetOf } = await setUp();
    const a = await send("A", { marks: [{ start: 0, end: 1, type: "bold" }] });
    const b = await reply(a, "B");
    const c = await reply(b, "C");
    const latest = await reply(a, "D");
    // C isn't in the count of 2, since it answers B and not A. `toMatchObject` also checks an
    // array's length, so this proves that A is the sole item.
    expect(await items()).toMatchObject([
      {
        kind: "reply-cluster",
        message: { marks: [{ type: "bold" }] },
        replyCluster: {
          replyCount: 2,
          latestReply: { messageId: latest.id, parentMessageId: a.id, excerpt: "D" },
        },
      },
    ]);
    // The path runs from the top down to the direct parent, so C, two levels below A, has the path
    // A, B.
    expect(await targetOf(c)).toMatchObject({
      placement: { kind: "reply-child", focusOriginMessageId: b.id, replyPath: [a.id, b.id] },
      flow: { role: "reply", flowRootMessageId: a.id, reply: { attachmentMessageId: a.id, depth: 2 } },
      timelineAnchorMessageId: a.id,
    });
    await remove(a);
    // B still has C under it and becomes a cluster, while D has no replies and becomes a thought.
    expect(await kinds()).toEqual(["B reply-cluster", "D thought"]);
  });

  test("a chain shows once for each branch, at its latest live step", async () => {
    const { send, carryOn, reply, remove, register, items, kinds, targetOf } = await setUp();
    const a = await send("A", { assetIds: [(await register("video")).id] });
    const b = await carryOn(a, "B");
    const c = await carryOn(b, "C");
    await carryOn(a, "fork");
    // A and B have no items because later live steps continue them. Each branch shows its own end,
    // and both lead back to A.
    expect(await kinds()).toEqual(["C continue-card", "fork continue-card"]);
    expect((await items())[0]?.continuation).toMatchObject({
      rootExcerpt: "A",
      rootMedia: { kind: "video" },
    });
    // A has two successors. The forward walk takes the earlier one, B, and follows it to C, so the
    // fork isn't the focus.
    expect(await targetOf(a)).toMatchObject({
      placement: { kind: "continuation-step", focusCurrentMessageId: c.id, rootMessageId: a.id },
      flow: { role: "backbone", backbone: { depth: 0, successorMessageId: b.id, endpointExact: true } },
    });
    // The anchor takes two hops: the reply's container is B, and B as an inner step is contained
    // by C.
    expect(await targetOf(await reply(b))).toMatchObject({
      flow: { flowRootMessageId: a.id },
      timelineAnchorMessageId: c.id,
    });

    await remove(a);
    // The deleted root still counts as a step: 3 in all, 2 available. `toStrictEqual` also proves
    // that the `rootMedia` key is absent and not merely undefined.
    expect((await items())[0]?.continuation).toStrictEqual({
      rootMessageId: a.id,
      rootAvailable: false,
      rootExcerpt: null,
      latestMessageId: c.id,
      stepCount: 3,
      availableStepCount: 2,
      truncated: false,
    });
    // With C gone, B is the latest live step and takes over the item. Its chain counts 2 steps,
    // the deleted A among them, and the earlier reply to B now shows in its cluster.
    await remove(c);
    expect((await items())[0]).toMatchObject({
      key: b.id,
      continuation: { stepCount: 2 },
      replyCluster: { replyCount: 1 },
    });
  });

  test.each([
    ["collapse", ["AB merge-destination"], "merge-source"],
    ["keep", ["A thought", "B thought", "AB merge-destination"], "timeline"],
  ] as const)("a merge in mode %s shows as %j", async (mode, shown, kind) => {
    const { db, clock, conversationId, send, items, kinds, targetOf } = await setUp();
    const [a, b] = [await send("A"), await send("B")];
    // Gives the merge a later time than its sources, so that it comes last in the expected order.
    clock.advance();
    await db.mergeMessages({ conversationId, sourceMessageIds: [a.id, b.id], text: "AB", mode });
    expect(await kinds()).toEqual(shown);
    const [first] = await items();
    // In mode keep the first item is the source A, which is already merged. In mode collapse it is
    // the combined message, which can be merged again.
    expect(first?.mergeIneligibleReason).toBe(mode === "keep" ? "already_merged" : null);
    const collapsedInto = mode === "keep" ? null : { destinationMessageId: first?.key };
    // A kept source is its own anchor, while a collapsed one is carried by the destination.
    // `first` is the right item in both modes.
    expect(await targetOf(a)).toMatchObject({
      placement: { kind },
      collapsedInto,
      timelineAnchorMessageId: first?.key,
    });
    expect(await db.navigation.resolveMessageTarget(a.id)).toMatchObject({ collapsedInto });
  });

  // The message at index 40 has 40 ancestors, and the walk collects indexes 39 down to 8. That
  // fills the path, so the container is the attachment point at index 0 and not the path's top at
  // index 8.
  test("a reply 40 levels deep keeps its 32 nearest ancestors and is carried by its attachment point", async () => {
    const { driver, send, reply } = await setUp();
    const ids = [(await send("top")).id];
    for (let depth = 0; depth < 40; depth++) ids.push((await reply({ id: ids[depth] as string })).id);
    expect(await readPlacement(driver, ids[40] as string)).toMatchObject({
      placement: { replyPath: ids.slice(8, 40) },
      container: ids[0],
    });
  });

  // The chain has 1002 messages, the root and 1001 steps, which is more than both the backward
  // count of 1000 messages and the forward walk of 1000 steps can cover.
  test("the walks along a very long chain end at their limits", async () => {
    const { driver, send, carryOn, items, targetOf } = await setUp();
    const root = await send("root");
    let last = root;
    for (let step = 0; step < 1001; step++) last = await carryOn(last);
    const summary = { truncated: true, availableStepCount: 1000 };
    // The step count and the root come from the flow index and are exact, while the available
    // count stops at 1000.
    expect(await items()).toMatchObject([
      { continuation: { ...summary, stepCount: 1002, rootExcerpt: "root" } },
    ]);
    // The first walk from the root ends one step short of the last message, so the endpoint isn't
    // exact. The anchor still is, because the search reads again from where the walk ended.
    expect(await targetOf(root)).toMatchObject({
      flow: { backbone: { endpointExact: false } },
      timelineAnchorMessageId: last.id,
    });
    // Without the index the summary falls back to its own walk: 1000 steps, with the farthest
    // counted message as the root, which is a step and not the real root.
    await driver.execAsync("DELETE FROM message_flow_index");
    expect(await items()).toMatchObject([
      { continuation: { ...summary, stepCount: 1000, rootExcerpt: "step" } },
    ]);
  }, 60_000);
});

describe("the projection", () => {
  test("a window is centred on the item that carries its target", async () => {
    const { db, send, reply } = await setUp();
    await send("A");
    const answer = await reply(await send("B"));
    for (const text of ["C", "D", "E"]) await send(text);
    const window = await db.timeline.getItemWindow(answer.id, 2);
    // The target is a reply to B, so B is the centre. A is all there is before it, C and D fill
    // the two places after it, and E falls outside.
    expect(window?.items.map((item) => item.message.text)).toEqual(["A", "B", "C", "D"]);
    expect(window).toMatchObject({
      targetIndex: 1,
      targetMessageId: answer.id,
      placement: { kind: "reply-child" },
    });
    // A target that exists but belongs to another conversation gives no window.
    expect(await db.timeline.getItemWindow(answer.id, 2, { conversationId: "other" })).toBeNull();
  });

  test("names the items that a change affects, and asks for a reload when they are too many", async () => {
    const { db, send, reply, carryOn } = await setUp();
    const affectedBy = async ({ id }: { id: string }) =>
      (await db.timeline.getItemsAffectedBy(id)).updates.map(({ messageId, item }) => [
        messageId,
        item?.kind,
      ]);
    const a = await send("A");
    const b = await carryOn(a);
    // A has no item once B continues it, so its update carries null, which tells a loaded timeline
    // to drop it.
    expect(await affectedBy(b)).toEqual([
      [b.id, "continue-card"],
      [a.id, undefined],
    ]);
    const answer = await reply(a);
    expect(await affectedBy(answer)).toEqual([
      [answer.id, undefined],
      [a.id, undefined],
    ]);

    // 50 replies are exactly the limit for dependents. The next one goes over it and asks for a
    // reload.
    for (let count = 0; count < 50; count++) await reply(b);
    expect((await db.timeline.getItemsAffectedBy(b.id)).reloadWindow).toBe(false);
    await reply(b);
    const crowded = await db.timeline.getItemsAffectedBy(b.id);
    // The 52 updates are B itself, its target A and 50 of the 51 replies.
    expect([crowded.reloadWindow, crowded.updates.length]).toEqual([true, 52]);
    expect(await db.timeline.getItemsAffectedBy("missing")).toEqual({
      conversationId: null,
      updates: [{ messageId: "missing", item: null }],
      reloadWindow: false,
    });
  });
});

test("navigation says why a message can't be shown", async () => {
  const { db, conversationId, send, remove } = await setUp();
  const [live, deleted] = [await send("live"), await remove(await send("deleted"))];
  // The functions are called apart from their object, which works because they don't use `this`.
  const resolvers = [db.navigation.resolveMessageTarget, db.navigation.resolveConversationTarget];
  await db.conversations.archiveConversation(conversationId);
  for (const resolve of resolvers) {
    // An archived conversation still gives an available target; the flag reports the state.
    expect(await resolve(live.id)).toMatchObject({
      status: "available",
      conversationId,
      conversationArchived: true,
    });
  }
  // From here both messages lie in a deleted conversation. The deleted one must still give its own
  // deletion as the reason.
  await db.conversations.softDeleteConversation(conversationId);
  for (const [messageId, reason] of [
    ["missing", "not_found"],
    [deleted.id, "deleted"],
    [live.id, "conversation_deleted"],
  ] as const) {
    for (const resolve of resolvers)
      expect(await resolve(messageId)).toEqual({ status: "unavailable", messageId, reason });
    expect(await db.timeline.getItemWindow(messageId)).toBeNull();
  }
});

test("a message is found in its item however often that was combined", async () => {
  const { db, conversationId, send } = await openTestConversation();
  const first = await send("milk");
  let list = first;
  for (let count = 0; count < 12; count++) {
    const sourceMessageIds = [list.id, (await send("more")).id];
    // Each round feeds the last combined message into the next merge, so the first message ends up
    // 12 containers deep.
    list = (await db.mergeMessages({ conversationId, sourceMessageIds, text: "list" })).message;
  }
  // The anchor search passes all 12 destinations in turn. The single item shows that the earlier
  // lists and the added messages are no longer on the timeline.
  expect(await db.timeline.getItemWindow(first.id)).toMatchObject({ items: [{ key: list.id }] });
});

test("a combined message's item carries its sources' attachments, also through a second combination", async () => {
  const { db, conversationId, send, register } = await openTestConversation();
  const withPhoto = async (name: string) =>
    (await send(name, { assetIds: [(await register("image", name)).id] })).id;
  const combine = async (...sourceMessageIds: string[]) =>
    (await db.mergeMessages({ conversationId, sourceMessageIds, text: "all" })).message.id;
  // The photos are sources of the inner message, not of the outer one, so they must come up
  // through two levels.
  const inner = await combine(await withPhoto("first"), await withPhoto("second"));
  await combine(inner, (await send("bare")).id);
  // The expected groups follow the order of the original sources. "bare" has no attachments and
  // adds no group.
  expect(await db.timeline.getLatestItems(conversationId, 5)).toMatchObject([
    {
      message: {
        mergedAssets: [{ assets: [{ displayName: "first" }] }, { assets: [{ displayName: "second" }] }],
      },
    },
  ]);
});
