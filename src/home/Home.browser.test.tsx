/*
 * Drives the home in a browser against a test database, with touches, keys and clicks, and checks
 * what is drawn, focused, stored or opened. Every test starts from `openHome`, directly or through
 * `openCopying`. Rows are found by the number in their title and not by their place, so `row(0)`
 * goes on meaning "Note 0" when the order changes. Rows are buttons, and in selection mode
 * checkboxes, so the role that is found also tells which mode the list is in.
 */
import { flushSync } from "react-dom";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { uuidIdGenerator } from "@/database";
import { showBanner } from "@/design/banner/banners";
import { renderCounts } from "@/diagnostics/performanceProbes";
import { DAY_MS } from "@/domain";
import { openComposerDraftStore } from "@/drafts/openDraftStore";
import { pressBack } from "@/platform/routing/back";
import { createRouter } from "@/platform/routing/router";
import { NotebookContext } from "@/shell/DatabaseProvider";
import {
  createNavigation,
  createScreenRouter,
  NavigationContext,
  ScreenRouterContext,
} from "@/shell/navigation/navigation";
import { putWordsInElements } from "@/testing/addOn";
import { openTestDatabase } from "@/testing/database";
import { touch } from "@/testing/finger";
import { fingersOn } from "@/testing/fingers";
import { frames } from "@/testing/frames";
import { holdLongTimers } from "@/testing/longTimers";
import { renderWithHosts } from "@/testing/render";
import { Home } from "./Home";

/**
 * Stands in for both screens. The tests look at the entries of the navigation, so nothing has to
 * be drawn for a conversation that opens.
 */
const blank = async () => ({ default: () => null });

/** A home with the conversations "Note 0", "Note 1"…, from the top down. */
async function openHome(count: number, failedReads = 0) {
  const { db, clock } = await openTestDatabase({ ids: uuidIdGenerator });
  const ids: string[] = [];
  // Made from the highest number down, with the clock moved on before each, so that "Note 0" is
  // the newest. A count of 3 creates Note 2, Note 1 and Note 0, while `ids[0]` still belongs to
  // "Note 0".
  for (let index = count - 1; index >= 0; index--) {
    clock.advance();
    ids[index] = (await db.conversations.createConversation({ title: `Note ${index}` })).id;
  }
  // The spy is in place before the render, so the home's first reads are the ones that fail. Once
  // the rejections are used up, calls reach the database again.
  const reads = vi.spyOn(db.conversationList, "listConversations");
  for (let read = 0; read < failedReads; read++) reads.mockRejectedValueOnce(new Error("unreadable"));
  const navigation = createNavigation({ index: blank, "conversation/[id]": blank }, createRouter);
  const router = createScreenRouter(navigation.router, navigation.router.state.getSnapshot().top.key);
  const composerDrafts = await openComposerDraftStore(db, { onError() {} });
  await renderWithHosts(
    <NotebookContext value={{ db, composerDrafts }}>
      <NavigationContext value={navigation}>
        <ScreenRouterContext value={router}>
          <Home />
        </ScreenRouterContext>
      </NavigationContext>
    </NotebookContext>,
  );
  // With no conversations, or after a failed read, there is no first row to wait for.
  if (count > 0 && failedReads === 0) await expect.element(row(0)).toBeVisible();
  // The conversations opened so far, in stack order. An entry without an `id` gives an empty
  // array, which `flatMap` drops, so the home itself isn't counted.
  const opened = () => navigation.router.state.getSnapshot().entries.flatMap(({ params }) => params.id ?? []);
  return { db, clock, ids, opened };
}

/**
 * One word and a comma may come before the title. The comma after the number keeps "Note 1" from
 * matching "Note 10".
 */
const titled = (index: number) => new RegExp(`^(\\w+, )?Note ${index},`);
const row = (index: number) => page.getByRole("button", { name: titled(index) });
const checkbox = (index: number) => page.getByRole("checkbox", { name: titled(index) });
const button = (name: string) => page.getByRole("button", { name, exact: true });
const title = (index: number) => row(index).getByText(`Note ${index}`).element();
/**
 * Returns a function, so that `expect.poll` can measure anew each time. In these tests a closed
 * row gives 0 and an open one 152.
 */
const slid = (index: number) => () => Math.round(row(index).element().getBoundingClientRect().left);

/**
 * The same menu holds the filters, the tags by name and "Select", so `name` can be any of these.
 */
async function chooseInFilterMenu(name: string) {
  await page.getByTestId("conversation-filter-trigger").click();
  await page.getByRole("menu").getByText(name, { exact: true }).click();
}

/** The first of two rows is chosen and being copied. The copy is made once `write` is called. */
async function openCopying() {
  const { db } = await openHome(2);
  const { promise: written, resolve: write } = Promise.withResolvers<void>();
  // Taken before the spy replaces it, as the mock still has to call the real method once `written`
  // resolves.
  const { duplicateConversation } = db;
  vi.spyOn(db, "duplicateConversation").mockImplementation((input) =>
    written.then(() => duplicateConversation(input)),
  );
  await chooseInFilterMenu("Select");
  await checkbox(0).click();
  // The selection bar's button carries the number chosen, the one that confirms doesn't. Exact
  // names keep the two apart.
  await button("Duplicate 1").click();
  await button("Duplicate").click();
  return { db, write };
}

test("a saved draft redraws its own row, and a change that shows nowhere redraws nothing", async () => {
  const { db, ids } = await openHome(6);
  // A copy, because the probe goes on counting in its own map.
  const before = new Map(renderCounts);
  const redrawn = (name: string) => (renderCounts.get(name) ?? 0) - (before.get(name) ?? 0);
  db.events.emit({ type: "conversation.updated", conversationId: ids[1] ?? "" });
  await db.drafts.upsertDraft({ conversationId: ids[0] ?? "", text: "half a thought" });
  await expect.element(row(0)).toHaveTextContent("Draft: half a thought");
  // The update of "Note 1" and the draft on "Note 0" together cost one render of the screen and
  // one of a row. Redrawing the whole list would count six rows.
  expect([redrawn("home_screen"), redrawn("home_row")]).toEqual([1, 1]);
});

test("a draft leaves its row, also after an add-on has put elements round its words", async () => {
  const { db, ids } = await openHome(1);
  const [conversationId = ""] = ids;
  await db.drafts.upsertDraft({ conversationId, text: "half a thought" });
  await expect.element(row(0)).toHaveTextContent("Draft: half a thought");
  const drawn = row(0).element();
  // From here the DOM no longer has the shape that React gave it, and taking the draft away has to
  // cope with that.
  putWordsInElements(drawn);
  await db.drafts.deleteDraft(conversationId);
  await expect.element(row(0)).toHaveTextContent("No messages yet");
  // After an error it would be drawn anew.
  expect(row(0).element()).toBe(drawn);
});

test("one row is open at a time, only a second swipe deletes, and Undo brings it back", async () => {
  const { ids, opened } = await openHome(3);
  holdLongTimers();
  touch(title(0)).move(40, 0).lift();
  await expect.poll(slid(0)).toBe(152);
  // Even a swipe as long as 390 only opens a closed row. It also closes the row that was open
  // before.
  touch(title(1)).move(390, 0).lift();
  await expect.poll(slid(1)).toBe(152);
  await expect.poll(slid(0)).toBe(0);

  // The press that closes the open row must not open a conversation as well.
  await page.getByTestId("swipe-delete-dismiss").click({ position: { x: 20, y: 20 } });
  await expect.poll(slid(1)).toBe(0);
  expect(opened()).toEqual([]);

  // Neither touch is a swipe to the right: the first begins 11 to the left, the second goes 13
  // down against 5 across. Moving far to the right afterwards doesn't make them one.
  touch(title(1)).move(-11, 0).move(60, 0).lift();
  touch(title(1)).move(5, 13).move(60, 13).lift();
  expect(slid(1)()).toBe(0);

  touch(title(1)).move(40, 0).lift();
  await expect.poll(slid(1)).toBe(152);
  // The layer that closes an open row also takes the second swipe, and 86 on it is enough to
  // delete.
  touch(page.getByTestId("swipe-delete-dismiss").element()).move(86, 0).lift();
  await expect.element(page.getByTestId(`conversation-swipe-${ids[1]}`)).not.toBeInTheDocument();
  await button("Undo").last().click();
  await expect.poll(slid(1)).toBe(0);
});

test("a row stays under the finger that presses it while another rises to the top", async () => {
  const { db, clock, ids } = await openHome(2);
  // `openHome` has already put its spy on this method; `vi.mocked` only gives it the type of one.
  const reads = vi.mocked(db.conversationList.listConversations).mock.settledResults;
  const before = reads.length;
  // `data-index` is the place in the list, while `index` is the number in the title.
  const isFirst = (index: number) =>
    row(index).element().closest("[data-index]")?.matches("[data-index='0']");
  const finger = touch(title(0));
  // The message has to be later than both conversations for "Note 1" to rise above "Note 0".
  clock.advance();
  await db.sendMessage({ conversationId: ids[1] ?? "", text: "new" });
  // The list must have been read again and had some frames to draw. Without this wait the next
  // check would pass merely because nothing had happened yet.
  await expect.poll(() => reads.length).toBeGreaterThan(before);
  await frames(3);
  expect(isFirst(0)).toBe(true);
  finger.lift();
  await expect.poll(() => isFirst(1)).toBe(true);
});

test("a row whose deletion fails slides back", async () => {
  const { db } = await openHome(1);
  // Deleting reads the conversation's selection first, so a read that fails makes the whole
  // deletion fail.
  const read = vi.spyOn(db.selection, "getConversationSelection").mockRejectedValue(new Error("unreadable"));
  touch(title(0)).move(40, 0).lift();
  await expect.poll(slid(0)).toBe(152);
  await page.getByTestId("swipe-delete-action").click();
  await button("OK").click();
  await expect.poll(slid(0)).toBe(0);
  // One call shows that the deletion did get as far as this read, and that it wasn't tried a
  // second time.
  expect(read).toHaveBeenCalledTimes(1);
});

test("the keyboard reaches every row and its actions, and keeps its place when one goes", async () => {
  const { ids, opened } = await openHome(60);
  row(0).element().focus();
  // End goes to "Note 59" and ArrowUp one back to "Note 58", which must be scrolled into view as
  // well as focused.
  await userEvent.keyboard("{End}{ArrowUp}");
  await expect.element(row(58)).toHaveFocus();
  await expect.element(row(58)).toBeInViewport();

  await userEvent.keyboard("{Tab}{Enter}");
  await expect.element(page.getByRole("menuitem", { name: "Customize" })).toHaveFocus();
  // Five steps down from "Customize" reach the sixth entry, which takes the row away. The focus
  // then passes to "Note 59", the row that followed it.
  await userEvent.keyboard("{ArrowDown}{ArrowDown}{ArrowDown}{ArrowDown}{ArrowDown}{Enter}");
  await expect.element(row(59)).toHaveFocus();
  await expect.element(row(58)).not.toBeInTheDocument();

  // The second Enter must not open the conversation again: its id is expected just once.
  await userEvent.keyboard("{Enter}{Enter}");
  await expect.poll(opened).toEqual([ids[59]]);
});

test("while the list moves up, its rows reach down to the edge", async () => {
  await openHome(40);
  const list = page.getByTestId("home-conversation-list").element();
  const rows = () => [...list.querySelectorAll("[data-index]")].map((row) => row.getBoundingClientRect());
  const lowest = () => Math.max(...rows().map(({ bottom }) => bottom));
  list.scrollTop = 1500;
  await expect.poll(lowest).toBeGreaterThan(list.getBoundingClientRect().bottom);
  // Five steps of 40 take the list from 1500 to 1300. After each, the lowest row must still reach
  // the bottom edge of the list, or a gap would show there.
  for (let step = 0; step < 5; step++) {
    list.scrollTop -= 40;
    await frames(2);
    expect(lowest()).toBeGreaterThanOrEqual(list.getBoundingClientRect().bottom);
  }
});

test("a selection keeps to the visible rows, asks before it deletes, and ends with Back", async () => {
  const { db, ids } = await openHome(4);
  await db.conversations.pinConversation(ids[1] ?? "");
  await db.conversations.pinConversation(ids[0] ?? "");
  await chooseInFilterMenu("Select");
  for (const index of [0, 1, 2]) await checkbox(index).click();
  // Three rows are chosen but only "Note 0" and "Note 1" are pinned, so the filter brings the
  // number chosen from 3 to 2.
  await chooseInFilterMenu("Pinned");
  await expect.element(button("Filter conversations: Pinned, 2")).toHaveAttribute("aria-pressed", "true");

  await button("Delete 2").click();
  await expect.element(page.getByText("Delete 2 conversations?")).toBeVisible();
  // Taking a row out of the selection while the question is open makes that question outdated. It
  // has to be asked again, now for one conversation.
  await checkbox(0).click();
  await button("Delete 1").click();
  await expect.element(page.getByText("Delete 1 conversation?")).toBeVisible();
  await button("Delete").click();
  // Only "Note 1" was deleted. "Note 0" had been taken out of the selection, so it is still there
  // to get the focus.
  await expect.element(row(0)).toHaveFocus();
  await expect.element(row(1)).not.toBeInTheDocument();

  await chooseInFilterMenu("Select");
  await expect.element(checkbox(0)).not.toBeChecked();
  // With all its effects: the next Back must find the selection gone.
  flushSync(pressBack);
  await expect.element(row(0)).toBeVisible();
  // The first Back ended only the selection and left the filter on. This one takes the filter
  // away, which brings back "Note 2", a row that isn't pinned.
  pressBack();
  await expect.element(row(2)).toBeVisible();
});

// The copy is held back until the question about deleting is on the screen. In the first case both
// belong to the same selection. In the second, Back has ended the selection that started the copy,
// and the question belongs to the one begun after it.
test.each([
  ["its copies", false],
  ["an earlier selection's copies", true],
])("a question about the selection outlives the end of %s", async (_, again) => {
  const { db, write } = await openCopying();
  if (again) {
    flushSync(pressBack);
    await chooseInFilterMenu("Select");
    await checkbox(0).click();
  }
  await button("Delete 1").click();
  write();
  await expect.element(page.getByText("Duplicated", { exact: true })).toBeVisible();
  await button("Delete").click();
  // Confirming still works after the copy has ended: the selection closes and one conversation
  // reaches the trash.
  await expect.element(page.getByRole("checkbox")).not.toBeInTheDocument();
  await expect.poll(() => db.trash.listTrashedConversations()).toHaveLength(1);
});

test("what is chosen while a deletion waits for copies stays chosen", async () => {
  const { db, write } = await openCopying();
  await button("Delete 1").click();
  await button("Delete").click();
  // The deletion is confirmed but waits for the copy, which `write` hasn't released yet. "Note 1"
  // is chosen in that gap.
  await checkbox(1).click();
  write();
  await expect.poll(() => db.trash.listTrashedConversations()).toHaveLength(1);
  // Only "Note 0" leaves the selection with the deletion, so "Note 1" is the one that is still
  // counted.
  await expect.element(button("Delete 1")).toBeVisible();
});

test("a failed load offers to try again, and an empty filter says so", async () => {
  // One conversation and one failing read: the first load fails, and the one that the button
  // starts goes through.
  await openHome(1, 1);
  await button("Try again").click();
  await expect.element(row(0)).toBeVisible();
  await chooseInFilterMenu("Archived");
  await expect.element(page.getByText("No archived conversations.")).toBeVisible();
});

async function openTags(index: number) {
  // The right click shows the row's preview, and the menu beside it leads to the tags.
  await row(index).click({ button: "right" });
  await page.getByRole("menuitem", { name: "Tags" }).click();
}

async function createTag(name: string) {
  await page.getByTestId("tag-name").fill(name);
  await button("Create").click();
}

test("a tag is made from the preview, narrows the list, and lets it go when it is deleted", async () => {
  await openHome(3);
  await openTags(0);
  await createTag("work");
  // Creating a tag closes the sheet by itself. Choosing an existing one, as below for "Note 2",
  // leaves it open until its own button closes it.
  await expect.element(page.getByTestId("tag-sheet")).not.toBeInTheDocument();
  await openTags(2);
  await button("work").click();
  await page.getByTestId("tag-sheet-close").click();
  await chooseInFilterMenu("work");
  await expect.element(row(1)).not.toBeInTheDocument();
  await expect.element(row(2)).toHaveTextContent("work");
  await chooseInFilterMenu("All");
  await expect.element(row(1)).toBeVisible();

  // The list is narrowed again, so that the tag is deleted while the filter rests on it. "Note 1"
  // can only come back if that filter goes too.
  await chooseInFilterMenu("work");
  await expect.element(row(1)).not.toBeInTheDocument();
  await openTags(0);
  await button("Delete: work").click();
  await button("Delete").click();
  await page.getByTestId("tag-sheet-close").click();
  await expect.element(row(1)).toBeVisible();
  await expect.element(row(2)).not.toHaveTextContent("work");
});

test("the fourth tag on a conversation and the 25th in the app are refused", async () => {
  const { db, ids } = await openHome(1);
  // With 23 tags there is room for one more. "fourth" is refused by the conversation but still
  // created, which makes 24, so "25th" is the one over the limit.
  for (let count = 0; count < 23; count++) await db.plan.createTag(`tag ${count}`, "ink");
  for (const { id } of (await db.plan.listTags()).slice(0, 3)) await db.plan.toggleTag(ids[0] ?? "", id);
  await openTags(0);
  await createTag("fourth");
  await expect
    .element(page.getByText("This conversation already has 3 tags. Remove one first."))
    .toBeVisible();
  await button("OK").click();
  await createTag("25th");
  await expect.element(page.getByText("There are already 24 tags. Delete one first.")).toBeVisible();
  await button("OK").click();
  // A refused name stays in the field, so it needn't be typed again.
  await expect.element(page.getByTestId("tag-name")).toHaveValue("25th");
});

test("a pinch opens the deck, where the keys turn the cards, a search narrows them, and Enter opens", async () => {
  const { ids, opened } = await openHome(5);
  // The two fingers start 200 apart and end 150 apart, which is enough to count as a pinch.
  fingersOn(title(0)).put(1, 100, 200).put(2, 100, 400).move(2, 100, 350).lift(1).lift(2);
  await expect.element(button("Open Note 0")).toHaveFocus();
  await userEvent.keyboard("{ArrowRight}");
  await expect.element(button("Open Note 1")).toHaveFocus();
  await page.getByTestId("spatial-title-search").fill("note 4");
  await expect.element(button("Open Note 4")).toBeEnabled();
  // The focus is still in the search field, so it has to be put on the card before Enter can open
  // it. Two presses must open it just once.
  button("Open Note 4").element().focus();
  await userEvent.keyboard("{Enter}{Enter}");
  await expect.poll(opened).toEqual([ids[4]]);
});

test("a banner that stays for long moves the only conversation once no finger presses that; one that stays all day makes way for the deck and for a search", async () => {
  await openHome(1);
  const banner = { topic: "copy", text: "Not saved", outlivesScreen: true };
  const edge = () => page.getByTestId("undo-feedback").element().getBoundingClientRect().bottom;
  const top = () => row(0).element().getBoundingClientRect().top;
  const topBefore = top();
  const finger = touch(title(0));
  showBanner({ ...banner, lifetimeMs: 60_000 });
  await expect.element(page.getByTestId("undo-feedback")).toBeVisible();
  // Time enough for a move to show, if the banner caused one while the finger is down.
  await frames(3);
  expect(top()).toBe(topBefore);
  finger.lift();
  // Once the finger is up, the whole row has to lie below the banner's lower edge.
  await expect.poll(() => top() - edge()).toBeGreaterThan(0);

  showBanner({ ...banner, lifetimeMs: DAY_MS });
  await button("More creation options").click();
  await button("Timeline").click();
  // The banner is only hidden while the deck is open. It shows again as soon as the deck closes,
  // and the wide search then hides it in the same way.
  await expect.element(page.getByTestId("undo-feedback")).not.toBeVisible();
  await button("Close conversation previews").click();
  await expect.element(page.getByTestId("undo-feedback")).toBeVisible();
  await button("More creation options").click();
  await button("Wide search").click();
  await expect.element(page.getByTestId("search-results").getByText("Note 0")).toBeVisible();
  await expect.element(page.getByTestId("undo-feedback")).not.toBeVisible();
});
