/*
 * Runs the whole search screen in a browser on a test database and watches both what is shown and
 * how often the database is searched. Each test opens its own screen with a given number of
 * messages in one conversation. From there it types, scrolls, sends more messages or covers the
 * screen. Most expectations poll, since results arrive and rows are measured some time after the
 * action.
 */
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { openTestDatabase } from "@/testing/database";
import { fingersOn } from "@/testing/fingers";
import { frames } from "@/testing/frames";
import { renderThemed } from "@/testing/render";
import { SearchScreen } from "./SearchScreen";

const field = page.getByRole("searchbox");
const chip = (name: string) => page.getByRole("checkbox", { name });

/** Searches a conversation "Trip" with so many messages about a train. */
async function openScreen(messages: number) {
  const { db, clock } = await openTestDatabase();
  const { id } = await db.conversations.createConversation({ title: "Trip" });
  const send = (text: string) => {
    // Gives each message a later time than the one before, so that the newest-first order is
    // certain.
    clock.advance();
    return db.sendMessage({ conversationId: id, text, draft: { kind: "none" } });
  };
  for (let index = 0; index < messages; index++) await send(`train ${index}`);
  // The spy lets calls through to the database and is set before the first render, so it counts
  // from the start.
  const searches = vi.spyOn(db.search, "searchGlobal");
  const onOpenResult = vi.fn();
  const sources = { repository: db.search, conversationList: db.conversationList, events: db.events };
  const screen = (active: boolean) => (
    <SearchScreen {...sources} active={active} onOpenResult={onOpenResult} />
  );
  const { rerender } = await renderThemed(screen(true));
  // Rendering the same screen again with another `active` keeps its state, as if it were covered
  // and uncovered.
  return { id, send, searches, onOpenResult, setActive: (active: boolean) => rerender(screen(active)) };
}

test("it opens focused on the recent conversations, and says why when it has nothing to show", async () => {
  const { id, onOpenResult, searches } = await openScreen(1);
  await expect.element(field).toHaveFocus();
  await page.getByRole("button", { name: /^Trip/ }).click();
  expect(onOpenResult.mock.lastCall).toMatchObject([
    { documentId: `browse:${id}`, conversationId: id, messageId: null },
  ]);

  // Just one call fails; the retry reaches the database and finds that nothing matches.
  searches.mockRejectedValueOnce(new Error("unreadable"));
  await field.fill("plane");
  await page.getByRole("button", { name: "Try again" }).click();
  await expect.element(page.getByText("No results")).toBeVisible();

  await chip("Archived").click();
  // The three types start out chosen, so these clicks switch them off and leave Archived as the
  // one chosen chip.
  for (const name of ["Conversations", "Messages", "Drafts"]) await chip(name).click();
  await expect.element(page.getByText("Select at least one result type.")).toBeVisible();
  await expect.element(page.getByRole("checkbox").first()).toHaveAccessibleName("Archived");
});

test("31 matches come as 30 and, near the end of the list, 1", async () => {
  const { searches } = await openScreen(31);
  await field.fill("train");
  await expect.element(page.getByText("train 30")).toBeVisible();
  // One search makes three calls, one for each type of result.
  expect(searches).toHaveBeenCalledTimes(3);
  await expect.element(page.getByTestId("announcements")).toHaveTextContent(/^30\+ results$/);
  const list = page.getByTestId("search-results").element();
  const endOfList = () => {
    // Set anew at each poll, because the list grows as the page arrives and its rows are measured.
    // "train 0" was sent first and so comes last.
    list.scrollTop = list.scrollHeight;
    return page.getByText("train 0").query();
  };
  await expect.poll(endOfList).not.toBeNull();
  // Titles, messages and drafts of the first search, then the second page of messages.
  expect(searches.mock.settledResults.map(({ value }) => value.length)).toEqual([0, 30, 0, 1]);
});

test("the hits follow the data; a covered screen catches up once, when it is seen again", async () => {
  const { send, searches, setActive } = await openScreen(0);
  await field.fill("train");
  await expect.element(page.getByText("No results")).toBeVisible();
  await send("first train");
  await expect.element(page.getByText("first train")).toBeVisible();

  await setActive(false);
  // Forgets the calls so far, so that the count below holds just those made after the screen was
  // covered.
  searches.mockClear();
  await send("second train");
  await send("third train");
  expect(searches).not.toHaveBeenCalled();
  await setActive(true);
  await expect.element(page.getByText("third train")).toBeVisible();
  // Two messages came in meanwhile, yet there is one round of three calls and not two.
  expect(searches).toHaveBeenCalledTimes(3);
});

test("who comes back finds the hits where they were, below a new one and past the first page", async () => {
  // With the newest first, "train 20" is the 41st of 61 hits and so lies on the second page of 30.
  const { send, setActive } = await openScreen(61);
  await field.fill("train");
  await expect.element(page.getByText("train 60")).toBeVisible();
  const list = page.getByTestId("search-results").element();
  const row = page.getByText("train 20");
  await expect
    .poll(() => {
      // Small steps let rows mount and the next page load on the way down.
      list.scrollTop += 200;
      return row.query();
    })
    .not.toBeNull();
  // Rows that were just mounted take their place once they are measured.
  await frames(10);
  const place = () => [list.scrollTop, row.query()?.getBoundingClientRect().top] as const;
  const [scrollTop, top] = place();
  await setActive(false);
  await send("train");
  await setActive(true);
  // The new hit adds its height above the row; the list must scroll by as much for the row to keep
  // its place.
  await expect.poll(() => place()[0]).toBeGreaterThan(scrollTop);
  expect(place()[1]).toBe(top);

  // Only a list that nobody moves is put right.
  const finger = fingersOn(list);
  // The finger stays down to the end of the test, so the list counts as being moved while the new
  // hit arrives.
  finger.put(1, 50, 300);
  finger.move(1, 50, 280);
  const moved = list.scrollTop;
  await send("train");
  await expect.poll(() => place()[1]).toBeGreaterThan(top ?? 0);
  expect(list.scrollTop).toBe(moved);
});
