/*
 * Tests the cache of newest items with a counted fake read: which requests share a held page, and
 * what makes the cache let go of it. The cache lives in the module and outlasts each test, so the
 * tests use conversation ids that differ from one another.
 */
import { expect, it, vi } from "vitest";
import { createDomainEventBus } from "@/domain";
import type { TimelineItem } from "@/repositories/client";
import { loadLatestItems, peekLatestItems } from "./latestItems";

function notebookOf(size: number) {
  const bus = createDomainEventBus();
  const getLatestItems = vi.fn(async (_id: string, limit: number) =>
    Array.from({ length: Math.min(size, limit) }, (_, n) => ({ key: `${n}` }) as TimelineItem),
  );
  return {
    bus,
    getLatestItems,
    load: (id: string, limit = 50) => loadLatestItems(bus, { getLatestItems }, id, limit),
  };
}

it("shares one read, and keeps its list for five minutes", async () => {
  const { load, getLatestItems } = notebookOf(60);
  // The request for 8 joins the read of 50 and gets its end, keys 42 to 49.
  const [whole, few] = await Promise.all([load("shared"), load("shared", 8)]);
  expect(few).toEqual(whole.slice(-8));
  expect(await load("shared")).toBe(whole);
  expect(getLatestItems).toHaveBeenCalledOnce();
  expect(peekLatestItems("shared", 50, Date.now() + 300_001)).toBeUndefined();
});

// A full read of 8 may hide older items, so it can't answer for 50. One that found 5 has reached
// the conversation's start and serves larger limits too.
it.each([
  [8, undefined],
  [5, 5],
])("a read of 8 that found %i serves a request for 50 with %s", async (size, served) => {
  await notebookOf(size).load(`of ${size}`, 8);
  expect(peekLatestItems(`of ${size}`, 50)?.length).toBe(served);
});

it("forgets what an event outdates, also while it is being read", async () => {
  const { bus, load } = notebookOf(3);
  await Promise.all([load("from"), load("drafted")]);
  // Left unawaited so that the move arrives during the read: the caller still gets its 3 items,
  // but the cache must not keep them.
  const reading = load("to");
  bus.emit({ type: "draft.updated", conversationId: "drafted" });
  bus.emit({
    type: "message.moved",
    conversationId: "to",
    messageId: "m",
    fromConversationId: "from",
    toConversationId: "to",
  });
  expect(await reading).toHaveLength(3);
  expect(["from", "to", "drafted"].filter((id) => peekLatestItems(id, 50))).toEqual(["drafted"]);
});

it("drops the first conversation for the 65th", async () => {
  const { load } = notebookOf(1);
  for (let n = 1; n <= 65; n++) await load(`c${n}`);
  expect(["c1", "c2", "c65"].filter((id) => peekLatestItems(id, 50))).toEqual(["c2", "c65"]);
});
