/*
 * Drives a search store through its operations, against a repository that leaves each request open
 * and timers that the test moves on. Every request is queued with a function that settles it, so a
 * test chooses the order in which answers, newer requests and timers meet, and can check which
 * answers the store still accepts. Waiting fires the debounce and the slow mark; answering settles
 * the queue and lets the store react before its state is read.
 */
import { expect, test } from "vitest";
import { SEARCH_ENTITY_TYPES } from "@/domain";
import { type SearchOptions, type SearchResult, SearchSupersededError } from "@/repositories/client";
import { createHeldTimers } from "@/testing/heldTimers";
import { searchHit } from "@/testing/searchHits";
import { createSearch } from "./search";

/**
 * Ids count up from `from`: `hits(30, 30)` is m30 to m59 and continues `hits(30)` without overlap.
 */
const hits = (count: number, from = 0) =>
  Array.from({ length: count }, (_, index) => searchHit(`m${from + index}`));

/** A search whose requests wait until the test answers them. */
function openSearch() {
  const { timers, wait } = createHeldTimers();
  const waiting: { query: string; options: SearchOptions; settle(answer: SearchResult[] | Error): void }[] =
    [];
  const searchGlobal = (query: string, options: SearchOptions = {}) =>
    new Promise<SearchResult[]>((resolve, reject) => {
      waiting.push({
        query,
        options,
        settle: (answer) => (answer instanceof Error ? reject(answer) : resolve(answer)),
      });
    });
  const { state, operations, stop } = createSearch({ searchGlobal }, 150, timers);

  // Takes the requests off the queue before settling them, so those that the answers set off wait
  // for the next call. A test can also splice requests out itself and pass them here later, to let
  // an old answer come after a newer one.
  async function answer(
    messages: SearchResult[] | Error,
    titles: SearchResult[] = [],
    requests = waiting.splice(0),
  ) {
    for (const { options, settle } of requests) {
      const [type] = options.entityTypes ?? [];
      settle(type === "message_text" ? messages : type === "conversation_title" ? titles : []);
    }
    await wait();
  }
  async function type(query: string) {
    operations.setQuery(query);
    await wait(150);
  }
  return { ...operations, stop, now: state.getSnapshot, waiting, wait, answer, type };
}

test("two quick strokes make one search of three requests, which counts as slow only after 300 ms", async () => {
  const { setQuery, now, waiting, wait, answer } = openSearch();
  // The second stroke restarts the 150 ms, so nothing has been asked after 149 + 149 = 298 ms. The
  // 300 ms until slow count from the sending of the requests, not from a stroke.
  setQuery("t");
  await wait(149);
  setQuery("tr ");
  await wait(149);
  expect([now().status, waiting.length]).toEqual(["typing", 0]);
  await wait(1);
  expect(waiting.map(({ query, options }) => [query, options])).toEqual(
    SEARCH_ENTITY_TYPES.map((type, index) => [
      "tr ",
      { entityTypes: [type], includeArchived: false, limit: [20, 30, 20][index] },
    ]),
  );
  await wait(299);
  expect(now()).toMatchObject({ status: "loading", slow: false });
  await wait(1);
  expect(now().slow).toBe(true);
  await answer([]);
  expect(now()).toMatchObject({ status: "empty", slow: false });
});

test.each(["the query is cleared", "its screen has gone"])(
  "an answer changes nothing once %s",
  async (end) => {
    const { type, setQuery, stop, now, wait, answer } = openSearch();
    await type("a");
    if (end === "its screen has gone") stop();
    else setQuery("  ");
    // The comparison below is by identity, so even an update to equal values would fail it, as
    // would a slow mark set during the wait.
    const before = now();
    await wait(1000);
    await answer(hits(1));
    expect(now()).toBe(before);
  },
);

test("an answer lands while a newer text waits, and its pages keep its own query", async () => {
  const { type, setQuery, loadMoreMessages, now, waiting, wait, answer } = openSearch();
  await type("a");
  setQuery("ab");
  await answer(hits(30));
  void loadMoreMessages();
  // Held back until the search for "ab" has shown its two hits. That search began a new
  // generation, so the late page is dropped.
  const page = waiting.splice(0);
  expect(page).toMatchObject([{ query: "a", options: { limit: 30, cursor: { documentId: "m29" } } }]);
  await wait(150);
  await answer(hits(2));
  await answer(hits(30, 30), [], page);
  expect(now()).toMatchObject({ messages: hits(2), hasMoreMessages: false, loadingMoreMessages: false });
});

// Whether more follows depends on the page's length before duplicates are removed: 30 known hits
// add nothing, yet keep the paging open. A failure counts as an empty page. Hits are told apart by
// message and document together, hence 30 + 1 = 31 for the copy.
test.each([
  ["a short page ends the paging", hits(1, 30), 31, false],
  ["a full page goes on, even if it brings nothing new", hits(30), 30, true],
  ["a failed page only ends the paging", new Error("unreadable"), 30, false],
  [
    "an attachment that a copy shares is a hit of its own",
    [searchHit("m0", { messageId: "copy" })],
    31,
    false,
  ],
])("%s", async (_, page, length, hasMoreMessages) => {
  const { type, loadMoreMessages, now, waiting, answer } = openSearch();
  await type("a");
  await answer(hits(30));
  void loadMoreMessages();
  void loadMoreMessages();
  expect(waiting).toHaveLength(1);
  await answer(page);
  expect(now().messages).toHaveLength(length);
  expect(now()).toMatchObject({ status: "results", hasMoreMessages, loadingMoreMessages: false });
});

test("a page isn't added to a list that a refresh has replaced meanwhile", async () => {
  const { type, refresh, loadMoreMessages, now, waiting, answer } = openSearch();
  await type("a");
  await answer(hits(30));
  refresh();
  const refreshing = waiting.splice(0);
  // Starts after the refresh and so shares its generation; only the changed identity of the
  // message list tells that the page no longer fits.
  void loadMoreMessages();
  await answer(hits(3), [], refreshing);
  await answer(hits(30, 30));
  expect(now().messages).toEqual(hits(3));
});

test("a refresh reads as many hits as are shown, if there still are", async () => {
  const { type, refresh, loadMoreMessages, now, waiting, answer } = openSearch();
  await type("a");
  await answer(hits(30));
  void loadMoreMessages();
  await answer(hits(30, 30));
  refresh();
  // These 30 are fewer than the 60 shown, so the old list stays while the search reads on behind
  // m30. The next 20 fall short of a long page of 100, which ends the reading at 50.
  await answer(hits(30, 1));
  expect(now().messages).toEqual(hits(60));
  expect(waiting).toMatchObject([{ options: { cursor: { documentId: "m30" } } }]);
  await answer(hits(20, 31));
  expect(now()).toMatchObject({ messages: hits(50, 1), hasMoreMessages: false });
});

test("media are read to their end behind the first page, and anew when the data change meanwhile", async () => {
  const { setMedia, refresh, loadMoreMessages, retry, now, waiting, answer } = openSearch();
  setMedia(true);
  await answer(hits(30));
  const first = { status: "results", messages: hits(30), hasMoreMessages: true };
  expect(now()).toMatchObject(first);
  void loadMoreMessages();
  const outdated = waiting.splice(0);
  expect(outdated).toHaveLength(1);
  refresh();
  await answer(hits(100, 30), [], outdated);
  await answer(hits(30));
  await answer(hits(100, 30));
  expect(now()).toMatchObject(first);
  // The refresh has gathered 30 + 100 hits unseen, so a failure on its third page leaves the first
  // 30 standing.
  await answer(new Error("unreadable"));
  expect(now()).toMatchObject({ ...first, status: "error" });
  retry();
  for (const page of [hits(30), hits(100, 30), hits(1, 130)]) await answer(page);
  expect(now()).toMatchObject({ status: "results", messages: hits(131), hasMoreMessages: false });
});

test("a filter takes its hits away at once, and searches visibly only when none are left", async () => {
  const { type, setFilter, now, answer } = openSearch();
  await type("a");
  await answer(hits(1), hits(1));
  setFilter("conversation_title", false);
  expect(now()).toMatchObject({ status: "results", conversations: [], messages: hits(1) });
  setFilter("message_text", false);
  expect(now().status).toBe("loading");
  setFilter("draft_text", false);
  // Settles what both earlier filter changes asked for, which turning off the last filter has
  // overtaken.
  await answer(hits(1));
  expect(now()).toMatchObject({ status: "no-filters", messages: [] });
  setFilter("message_text", true);
  expect(now().status).toBe("loading");
});

test("a mark and the media mode ask for messages alone, at once and without a query", () => {
  const { setFilter, setMarked, setMedia, setIncludeArchived, waiting } = openSearch();
  setFilter("message_text", false);
  setIncludeArchived(true);
  // A mark turns the message filter on again, which makes the search askable; repeating the same
  // mark sends nothing.
  setMarked("pin");
  setMarked("pin");
  setMedia(true);
  const request = { entityTypes: ["message_text"], includeArchived: true, limit: 30, marked: "pin" };
  expect(waiting.map(({ options }) => options)).toEqual([request, { ...request, media: "visual" }]);
});

test("a failure keeps the hits; a refresh stays silent, and a retry shows", async () => {
  const { type, refresh, retry, now, waiting, answer } = openSearch();
  await type("a");
  await answer(hits(1));
  await type("ab");
  await answer(new Error("unreadable"));
  refresh();
  expect(now()).toMatchObject({ status: "error", messages: hits(1) });
  retry();
  // Ignored, because the retry is loading already: three requests from the first refresh and three
  // from the retry make 6.
  refresh();
  expect([now().status, waiting.length]).toEqual(["loading", 6]);
});

test("a search whose turn another one took is no failure, and is asked again", async () => {
  const { type, now, wait, answer } = openSearch();
  await type("a");
  await answer(new SearchSupersededError());
  expect(now().status).toBe("loading");
  await wait(150);
  await answer(hits(1));
  expect(now().status).toBe("results");
});
