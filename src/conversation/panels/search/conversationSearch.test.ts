/*
 * Drives the conversation search with held timers and a fake repository whose pages are answered
 * by hand, which fixes the order of typing, answers, failures and changes. Looking up what matches
 * answers by itself, while requests for the hits themselves gather in `pages` in the order they
 * were made and stay open until a test answers or fails them. The panel's height is checked at the
 * end as plain arithmetic.
 */
import { expect, test } from "vitest";
import type { ConversationSearchItem } from "@/repositories/client";
import { createHeldTimers } from "@/testing/heldTimers";
import { createConversationSearch } from "./conversationSearch";
import { searchPanelHeight } from "./panelHeight";

/**
 * Compared with `toBe` in places, which proves that the state holds this very answer and not an
 * equal one.
 */
const HITS = [{ id: "hit" }] as ConversationSearchItem[];
const found = (count: number) => Array.from({ length: count }, (_, index) => ({ messageId: `${index}` }));

function start(count = 1) {
  const { timers, wait } = createHeldTimers();
  const asked: unknown[] = [];
  const pages: { ids: string[]; answer(hits?: ConversationSearchItem[]): void; fail(): void }[] = [];
  const search = createConversationSearch(
    {
      findInConversation: async (_, query, filter) => {
        asked.push([query, filter]);
        return found(count);
      },
      searchConversation: (_, _query, { hits = [] } = {}) =>
        new Promise((resolve, fail) => {
          const ids = hits.map((hit) => hit.messageId);
          // Without an argument it answers one item for each id asked for, in the same order, so
          // the list can be checked against what was found.
          const answer = (items = ids.map((id) => ({ id }) as ConversationSearchItem)) => resolve(items);
          pages.push({ ids, answer, fail });
        }),
    },
    "c",
    timers,
  );
  return { ...search, now: search.state.getSnapshot, asked, pages, wait };
}

test("quick typing asks once, and an answer to an older query is dropped", async () => {
  const { setQuery, now, asked, pages, wait } = start();
  setQuery("a");
  await wait(199);
  // One millisecond before the first wait would end, this starts a new one. The trailing space
  // reaches the repository as typed.
  setQuery("ab ");
  await wait(200);
  expect(asked).toEqual([["ab ", "all"]]);

  setQuery("abc");
  // Typing "abc" has already cancelled the search that this page belongs to.
  pages[0]?.answer(HITS);
  await wait(200);
  expect(now()).toMatchObject({ status: "searching", hits: [] });
  pages[1]?.answer(HITS);
  await wait();
  expect(now()).toMatchObject({ status: "done", hits: HITS });

  setQuery("abcd");
  await wait(200);
  expect(now().hits).toBe(HITS);
  pages[2]?.fail();
  await wait();
  expect(now()).toMatchObject({ status: "error", hits: [] });
});

test("all hits are counted at once and read page by page, also after a page that failed", async () => {
  const { setQuery, loadMore, now, pages, wait } = start(130);
  const counts = () => [now().hits.length, now().further.length];
  // The second call comes while the first page is still open and must not ask for another.
  const scroll = async () => {
    void loadMore();
    void loadMore();
    await wait();
  };
  setQuery("a");
  await wait(200);
  pages[0]?.answer();
  await wait();
  expect(counts()).toEqual([60, 70]);
  await scroll();
  pages[1]?.fail();
  await wait();
  // Page 1 failed and left the list at 60, so page 2 asks for the same 60 hits again and page 3
  // for the last 10.
  for (const page of [2, 3]) {
    await scroll();
    pages[page]?.answer();
    await wait();
  }
  await scroll();
  expect(counts()).toEqual([130, 0]);
  expect(now().hits.map((hit) => hit.id)).toEqual(found(130).map((hit) => hit.messageId));
  expect(pages).toHaveLength(4);
});

test("after a change the hits that were read are read again, and a page of before is dropped", async () => {
  const { setQuery, loadMore, refresh, now, pages, wait } = start(130);
  setQuery("a");
  await wait(200);
  pages[0]?.answer();
  await wait();
  void loadMore();
  pages[1]?.answer();
  await wait();

  refresh();
  void loadMore();
  await wait(200);
  expect(now()).toMatchObject({ status: "done", hits: { length: 120 } });
  // The renewed list is as long as the one on show, 120 hits instead of a first page of 60.
  expect(pages[3]?.ids).toHaveLength(120);
  pages[3]?.answer(HITS);
  await wait();
  // The list that this page continues has been replaced by now, so its 10 hits aren't appended.
  pages[2]?.answer();
  await wait();
  expect(now().hits).toBe(HITS);
});

test("changes that follow each other don't put an answer off, and the last one is heard", async () => {
  const { setQuery, refresh, now, pages, wait } = start();
  setQuery("a");
  await wait(150);
  // Falls within the wait, so the search that starts 50 ms later covers it. The next refresh comes
  // after that start and needs a second search.
  refresh();
  await wait(50);
  refresh();
  pages[0]?.answer(HITS);
  await wait();
  expect(now()).toMatchObject({ status: "done", hits: HITS });
  await wait(200);
  pages[1]?.answer([]);
  await wait(200);
  expect([now().hits, pages.length]).toEqual([[], 2]);
});

test('a filter searches without a query, and "all" needs one', async () => {
  const { setFilter, now, pages, wait } = start();
  setFilter("photos");
  await wait(200);
  pages[0]?.answer(HITS);
  await wait();
  expect(now().hits).toBe(HITS);
  setFilter("all");
  expect(now()).toMatchObject({ status: "idle", hits: [] });
});

// No hits take 100 + 84 + 12 = 196 and three take 100 + 218 + 12 = 330. Sixty meet the limit of
// 640 - 40 = 600, or 800 - 300 - 40 - 12 = 448 over the keyboard, unless the floor of 500 is
// higher.
test.each([
  [0, 0, 0, 196],
  [3, 0, 0, 330],
  [60, 0, 0, 600],
  [60, 300, 0, 448],
  [60, 300, 500, 500],
])("%i hits over a keyboard of %i with a floor of %i take %i", (hits, keyboardHeight, floor, height) => {
  expect(searchPanelHeight(hits, { windowHeight: 800, top: 40, keyboardHeight, floor })).toBe(height);
});
