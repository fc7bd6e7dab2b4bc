import { expect, test } from "vitest";
import type { ConversationSearchItem } from "@/repositories/client";
import { createHeldTimers } from "@/testing/heldTimers";
import { createConversationSearch } from "./conversationSearch";
import { searchPanelHeight } from "./panelHeight";

const HITS = [{ id: "hit" }] as ConversationSearchItem[];

function start() {
  const { timers, wait } = createHeldTimers();
  const calls: { asked: unknown[]; answer(hits: ConversationSearchItem[]): void; fail(): void }[] = [];
  const search = createConversationSearch(
    {
      searchConversation: (_, query, options) =>
        new Promise((answer, fail) => void calls.push({ asked: [query, options], answer, fail })),
    },
    "c",
    timers,
  );
  return { ...search, now: search.state.getSnapshot, calls, wait };
}

test("quick typing asks once, and an answer to an older query is dropped", async () => {
  const { setQuery, now, calls, wait } = start();
  setQuery("a");
  await wait(199);
  setQuery("ab ");
  await wait(200);
  expect(calls.map(({ asked }) => asked)).toEqual([["ab ", { filter: "all", limit: 60 }]]);

  setQuery("abc");
  calls[0]?.answer(HITS);
  await wait(200);
  expect(now()).toMatchObject({ status: "searching", hits: [] });
  calls[1]?.answer(HITS);
  await wait();
  expect(now()).toMatchObject({ status: "done", hits: HITS });

  setQuery("abcd");
  await wait(200);
  expect(now().hits).toBe(HITS);
  calls[2]?.fail();
  await wait();
  expect(now()).toMatchObject({ status: "error", hits: [] });
});

test('a filter searches without a query, and "all" needs one', async () => {
  const { setFilter, now, calls, wait } = start();
  setFilter("photos");
  await wait(200);
  calls[0]?.answer(HITS);
  await wait();
  expect(now().hits).toBe(HITS);
  setFilter("all");
  expect(now()).toMatchObject({ status: "idle", hits: [] });
});

test.each([
  [0, 0, 0, 196],
  [3, 0, 0, 330],
  [60, 0, 0, 600],
  [60, 300, 0, 448],
  [60, 300, 500, 500],
])("%i hits over a keyboard of %i with a floor of %i take %i", (hits, keyboardHeight, floor, height) => {
  expect(searchPanelHeight(hits, { windowHeight: 800, top: 40, keyboardHeight, floor })).toBe(height);
});
