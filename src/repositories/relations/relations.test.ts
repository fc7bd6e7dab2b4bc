/*
 * Exercises the chain, paging, reply cluster and undo reads against a test conversation. Messages
 * have short texts, and the helpers join these into strings, so one comparison checks both
 * membership and order. Each test builds its links first and then deletes, archives or unlinks, so
 * the order of the calls is part of what is tested.
 */
import { expect, test } from "vitest";
import { openTestConversation } from "@/testing/conversation";
import type { MessageWithRelation } from "../records/types";
import type { ChainNode } from "./types";

const textsOf = (messages: MessageWithRelation[] = []) => messages.map((message) => message.text).join("");
/**
 * A dash marks a step whose message is withheld, so "A-C" means that the middle step is there but
 * deleted.
 */
const stepsOf = (nodes: ChainNode[] = []) => nodes.map((node) => node.message?.text ?? "-").join("");

test("chain and lineage pass through deleted steps, prefer a live fork and say when there is more", async () => {
  const { db, send, carryOn, remove } = await openTestConversation();
  const b = await carryOn(await send("A"), "B");
  const c = await carryOn(b, "C");
  // X continues C before D does, so creation time alone would choose X. The lineage must still go
  // on to D, because live successors sort first.
  await remove(await carryOn(c, "X"));
  const d = await carryOn(c, "D");
  await remove(await carryOn(d, "E"));
  await remove(b);

  const chain = async (maxDepth?: number) => {
    const read = await db.relations.getContinuationChain(d.id, { maxDepth });
    return [stepsOf(read?.ancestors), read?.truncated];
  };
  // D has three ancestors. The default and 3 hold them all, 2 loses A, and 0 is raised to 1, which
  // leaves only C.
  expect([await chain(), await chain(3), await chain(2), await chain(0)]).toEqual([
    ["A-C", false],
    ["A-C", false],
    ["-C", true],
    ["C", true],
  ]);

  const lineage = async (before?: number, after?: number) => {
    const read = await db.relations.getContinuationLineage(c.id, { before, after });
    return [stepsOf(read?.nodes), read?.nodes[0]?.offset, read?.hasMoreBefore, read?.hasMoreAfter];
  };
  // With 2 and 1, A is the start of the chain, so nothing lies before it, while the deleted E
  // still counts as more after D. With 0 and 0, only C remains and both sides report more.
  expect([await lineage(), await lineage(2, 1), await lineage(0, 0)]).toEqual([
    ["A-CD-", -2, false, false],
    ["A-CD", -2, false, true],
    ["C", 0, true, true],
  ]);
});

test("replies and continuations come page by page, even of a deleted message, but not out of the trash", async () => {
  const { db, conversationId, send, reply, carryOn, remove } = await openTestConversation();
  const { relations, flows } = db;
  const origin = await send("origin");
  // The text "b" answers "a", not the origin. It therefore belongs to the origin's cluster but not
  // to its direct replies.
  await reply(await reply(origin, "a"), "b");
  await remove(await reply(origin, "x"));
  await reply(origin, "c");
  for (const text of ["1", "2", "3"]) await carryOn(origin, text);

  const first = await relations.getContinuations(origin.id, { limit: 2 });
  // The page is exactly full with "3", yet the cursor is null, because the query asks for one row
  // beyond the limit and finds none.
  const rest = await relations.getContinuations(origin.id, { limit: 1, after: first?.nextCursor });
  expect([textsOf(first?.continuations), textsOf(rest?.continuations), rest?.nextCursor]).toEqual([
    "12",
    "3",
    null,
  ]);
  // A limit of 0 is raised to 1, so the first page holds "a". The count of 3 covers a, b and c
  // over all pages and leaves out the deleted x.
  const top = await flows.getReplyCluster(origin.id, { limit: 0 });
  const below = await flows.getReplyCluster(origin.id, { after: top?.nextCursor });
  expect([textsOf(top?.replies), textsOf(below?.replies), top?.replyCount]).toEqual(["a", "bc", 3]);

  await remove(origin);
  expect(await relations.getReplyFocus(origin.id)).toMatchObject({
    origin: null,
    originAvailable: false,
    replyCount: 2,
    replies: [{ text: "a" }, { text: "c" }],
  });
  expect(await flows.getReplyCluster(origin.id)).toMatchObject({
    attachment: null,
    attachmentAvailable: false,
  });

  await db.conversations.softDeleteConversation(conversationId);
  // Runs through whatever methods the repository has, so one added later must also answer null
  // here when called with just an id.
  for (const read of [...Object.values(relations), flows.getReplyCluster])
    expect(await read(origin.id)).toBeNull();
});

test("a link is undone only while it is the user's and the one that was seen", async () => {
  const { db, conversationId, send, reply, events } = await openTestConversation();
  const a = await send("A");
  const b = await reply(a);
  const c = await reply(b);
  const seen = {
    conversationId,
    sourceMessageId: b.id,
    relationType: "reply",
    expectedTargetMessageId: a.id,
  } as const;
  // Resolves to the reason of the error. An undo that went through would resolve to its result
  // object instead and fail the comparison.
  const refusal = (changes = {}) =>
    db.undoMessageRelation({ ...seen, ...changes }).catch((error) => error.reason);
  expect(await refusal({ conversationId: "other" })).toBe("message_unavailable");
  expect(await refusal({ expectedTargetMessageId: c.id })).toBe("relation_changed");
  await db.conversations.archiveConversation(conversationId);
  expect(await refusal()).toBe("read_only");
  await db.conversations.unarchiveConversation(conversationId);
  // Empties the array in place, since the conversation goes on filling this same one. The list
  // checked below then shows that the second undo sent no event.
  events.length = 0;

  expect(await db.undoMessageRelation(seen)).toEqual({ removed: true });
  expect(await db.undoMessageRelation(seen)).toEqual({ removed: false });
  expect(events).toEqual([
    {
      type: "relation.removed",
      conversationId,
      messageId: b.id,
      targetMessageId: a.id,
      relationType: "reply",
    },
  ]);
  // C was at depth 2 under A. With the link from B to A gone, B heads its own cluster and C moves
  // to depth 1 under it.
  expect((await db.messages.getMessage(c.id))?.replyAttachment).toEqual({
    attachmentMessageId: b.id,
    depth: 1,
  });
  // Only C still has a link, so a full rebuild gives one reply row, in line with the repaired
  // index.
  expect(await db.flows.rebuildFlowIndex()).toEqual({ replyRows: 1, continuationRows: 0 });
});
