/*
 * Plays selections, combinations, moves and marks through the whole conversation screen in a real
 * browser. Each test opens a scene, sends its messages to the database, then shows the screen and
 * works it by pointer, keyboard or Back. Some tests change the database while the screen is open,
 * to see that it follows. An awaited `expect.element` retries until it holds, whereas `query()`,
 * `all()` and a plain `expect` look once, so they stand after something that was waited for.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderCounts } from "@/diagnostics/performanceProbes";
import { pressBack } from "@/platform/routing/back";
import {
  button,
  chooseAction,
  chooseOption,
  combineTwo,
  field,
  menuItem,
  openScene,
} from "@/testing/conversationScreen";
import { holdLongTimers } from "@/testing/longTimers";
import { marksOf } from "@/testing/marks";
import { answerShownAlert } from "@/testing/messageOperations";

/**
 * The name is matched anywhere in the label and without an anchor, so "Note 7" would also find
 * "Note 77". Names must be distinct within a test.
 */
const row = (name: string) => page.getByRole("checkbox", { name: new RegExp(name) });
const bar = page.getByTestId("merge-selection-bar");
const timeline = page.getByTestId("timeline-list");
const chips = page.getByTestId("favorite-chip");
const pinned = page.getByTestId("pinned-banner-main");
const originals = page.getByTestId("provenance-sheet");

// Storage outlives a single test in the same browser page, so it is emptied before each one.
beforeEach(async () => {
  localStorage.clear();
  await page.viewport(390, 844);
});

/**
 * Needs messages named One and Two on screen. The menu action starts the selection with One in it,
 * so only Two is left to tick.
 */
async function openPreview() {
  await chooseAction("One", "Organize", "Merge");
  await row("Two").click();
  await combineTwo();
}

test("edits at both ends of the preview keep the formatting between them, and the originals can be seen", async () => {
  const { db, id, send, show } = await openScene();
  // Positions count from 1 and include the last one: 1-3 covers all of "One".
  await send("One", { marks: marksOf("bold 1-3") });
  await send("Two");
  await show();
  await openPreview();
  await button("Edit").click();
  // Types at the end, then jumps to the start and types there, and confirms with Control and
  // Enter. The three characters of "So " move the bold from 1-3 to 4-6.
  await userEvent.keyboard("!{Control>}{Home}{/Control}So {Control>}{Enter}{/Control}");
  // This click waits for its button, so the combined message is on screen before the database is
  // read.
  await page.getByTestId("merge-provenance").click();
  expect(await db.messages.getLatestMessages(id, 5)).toMatchObject([
    { text: "So One\n\nTwo!", marks: marksOf("bold 4-6") },
  ]);

  await button("Original 2 of 2: Two").click();
  await expect
    .element(page.getByTestId("provenance-lifted").getByTestId("merged-source-highlight"))
    .toHaveTextContent("Two");
  // The combined message is the only one left, as the list above shows, so the latest one is the
  // message whose originals are open. The sheet must not outlive it.
  await db.deleteMessage({ messageId: (await db.messages.getLatestMessages(id, 1))[0]?.id ?? "" });
  await expect.element(originals).not.toBeInTheDocument();
});

test("Back closes the preview with its selection, then a selection alone; the keyboard keeps its place", async () => {
  const { send, show } = await openScene();
  await send("One");
  await send("Two");
  await show();
  await openPreview();
  // One Back is enough for both: the preview doesn't fall back to the selection that it came from.
  pressBack();
  await expect.element(bar).not.toBeInTheDocument();
  await expect.element(page.getByTestId("merge-result-bubble")).not.toBeInTheDocument();

  await chooseOption("Select");
  await userEvent.keyboard("{Tab}");
  row("One").element().focus();
  // Counts the draws of the screen, the timeline and the message cells. Ticking a row may change
  // the bar, but must not redraw any of these three.
  const draws = () =>
    ["conversation_screen", "timeline", "message_cell"].map((name) => renderCounts.get(name));
  // Taken after the focus has moved, so that only the key press lies between the two counts.
  const before = draws();
  await userEvent.keyboard(" ");
  await expect.element(bar).toHaveTextContent("1 selected");
  expect(draws()).toEqual(before);
  await userEvent.keyboard("{Escape}");
  // Focus returns to the message whose checkbox had it, though the row has changed its role from
  // checkbox to article.
  await expect.element(page.getByRole("article", { name: /^One/ })).toHaveFocus();
  await expect.element(field).toBeVisible();
});

test("a selection lets go of what has gone, and combines the words of this moment", async () => {
  const { db, id, send, show } = await openScene();
  const messageId = await send("One");
  await send("Two");
  // Three and Four are combined before the screen opens, so "Both" can be selected as one message
  // and then vanish through the undo.
  const sourceMessageIds = [await send("Three"), await send("Four")];
  const { mergeId } = await db.mergeMessages({ conversationId: id, sourceMessageIds, text: "Both" });
  await show();
  await chooseAction("One", "Organize", "Merge");
  for (const name of ["Two", "Both"]) await row(name).click();
  await expect.element(bar).toHaveTextContent("3 selected");
  // Both changes come from outside the screen. The edit must show up in the preview, and the undo
  // takes "Both" out of the selection, which goes from 3 to 2.
  await db.editMessage({ messageId, text: "One more" });
  await db.undoMerge({ mergeId });
  await expect.element(bar).toHaveTextContent("2 selected");
  await button("Combine 2").click();
  await expect.element(page.getByTestId("merge-result-body")).toHaveTextContent(/^One more\s*Two$/);
});

test("words of an undone combination come once the info pages have closed", async () => {
  const { send, show } = await openScene();
  holdLongTimers();
  await send("One");
  await send("Two");
  await show();
  await openPreview();
  await button("Edit").click();
  // The added "!" tells the confirmed words from the originals: the undo has to bring back "Two!",
  // not "Two".
  await userEvent.keyboard("!{Control>}{Enter}{/Control}");
  await expect.element(bar).not.toBeInTheDocument();
  await button("Conversation info").click();
  await expect.element(page.getByRole("heading", { name: "Conversation info" })).toHaveFocus();
  await button("Undo combine").click();
  await expect.element(page.getByText("Combination undone").first()).toBeInTheDocument();
  // The undo has taken effect, but the info page must still be there. The preview waits and opens
  // only after the Back that follows.
  await expect.element(page.getByRole("heading", { name: "Conversation info" })).toBeInTheDocument();
  pressBack();
  await expect.element(page.getByTestId("merge-result-body")).toHaveTextContent(/^One\s*Two!$/);
});

// The capital words are replaced by real ids inside the test. The first query names only a source,
// which has been combined away, and still has to lead to the same sheet as the second.
test.for(["focusMessage=SOURCE", "focusMessage=COMBINED&provenanceOf=COMBINED&provenanceSource=SOURCE"])(
  "opened with %s, it shows the originals at that source, and the combined message only once",
  async (query) => {
    const { db, id, send, show } = await openScene();
    const sourceMessageIds = [await send("One"), await send("Two"), await send("Three")];
    const { message } = await db.mergeMessages({
      conversationId: id,
      sourceMessageIds,
      text: "One Two Three",
    });
    // COMBINED can occur twice and needs `replaceAll`; SOURCE occurs once in either query. The
    // lower-case letters in `provenanceSource` keep it from being matched.
    const router = await show(
      `?${query.replaceAll("COMBINED", message.id).replace("SOURCE", sourceMessageIds[2] ?? "")}`,
    );
    await expect.element(button("Original 3 of 3, matches your search: Three")).toBeInViewport({ ratio: 1 });
    // The message in the timeline stays in the document but is transparent while the sheet shows
    // it, and becomes visible again when the sheet closes.
    const beneath = timeline.getByTestId("message-canvas");
    await expect.element(beneath).toHaveStyle({ opacity: "0" });
    pressBack();
    await expect.element(originals).not.toBeInTheDocument();
    await expect.element(beneath).toHaveStyle({ opacity: "1" });
    // The Back was used up by the sheet and didn't leave the conversation.
    expect(router.state.getSnapshot().top.name).toBe("conversation/[id]");
  },
);

test("Back closes the originals before the focus under them, also once another screen has covered both", async () => {
  const { db, id, send, show } = await openScene();
  const sourceMessageIds = [await send("One"), await send("Two")];
  const { message } = await db.mergeMessages({ conversationId: id, sourceMessageIds, text: "One Two" });
  // The answer is sent while the query is being built, so the screen opens with the focus on it.
  const router = await show(`?focusMessage=${await send("Answer", { replyToMessageId: message.id })}`);
  const focus = page.getByTestId("relation-focus");
  await focus.getByTestId("merge-provenance").click();
  await expect.element(originals).toBeVisible();
  router.push(`/conversation-favorites/${id}`);
  // The sheet is rendered only while its screen is active. What it shows is kept in the screen's
  // state, so it comes back once the pushed screen is gone.
  await expect.element(originals).not.toBeInTheDocument();
  router.back();
  await expect.element(originals).toBeVisible();
  pressBack();
  await expect.element(originals).not.toBeInTheDocument();
  // Had Back reached the focus first, the originals would have been left without the view that
  // they were opened from.
  await expect.element(focus).toBeVisible();
  expect(router.state.getSnapshot().top.name).toBe("conversation/[id]");
});

test("the sheet of actions offers to combine in the timeline, but not in a focus", async () => {
  const { send, show } = await openScene();
  const reply = await send("Answer", { replyToMessageId: await send("Root") });
  await show(`?focusMessage=${reply}`);
  const openSheet = async (place: string) => {
    const opener = page.getByTestId(place).getByLabelText("Message actions").last();
    await expect.element(opener).toBeInTheDocument();
    // A click on the element itself, since the locator's click would wait until the button is
    // visible and can be reached by the pointer.
    (opener.element() as HTMLElement).click();
    await expect.element(button("Move")).toBeVisible();
  };
  await openSheet("relation-focus");
  // Looks once and doesn't wait. That is enough, because "Move" of the same sheet has just been
  // seen.
  expect(button("Merge").query()).toBeNull();
  await button("Cancel").click();
  // The focus has to be gone before the sheet is opened again, now from the timeline beneath it.
  await page.getByTestId("thought-focus-close").click();
  await expect.element(page.getByTestId("relation-focus")).not.toBeInTheDocument();
  await openSheet("timeline-underlay");
  await expect.element(button("Merge")).toBeVisible();
});

test("after two deletions, more can be selected also from over the info pages", async () => {
  const { send, show } = await openScene();
  for (const text of ["One", "Two", "Three"]) await send(text);
  holdLongTimers();
  // Only deletions that follow each other quickly lead to the offer.
  const clock = vi.spyOn(Date, "now").mockReturnValue(Date.now());
  // Registered at once, so the clock is also released when the test fails later on.
  onTestFinished(() => clock.mockRestore());
  await show();
  for (const text of ["One", "Two"]) {
    await chooseAction(text, "Delete");
    await button("Delete").click();
  }
  await button("Conversation info").click();
  await expect.element(page.getByRole("heading", { name: "Conversation info" })).toHaveFocus();
  // Pressed while the info page is in front; the row that is ticked next belongs to the timeline,
  // so the page has to give way.
  await button("Select").click();
  await row("Three").click();
  await expect.element(bar).toHaveTextContent("1 selected");
});

test("a reply moves from its focus with its thread, once the list of destinations could be read", async () => {
  const { db, send, show } = await openScene();
  await db.conversations.createConversation({ title: "Porto" });
  const reply = await send("Answer", { replyToMessageId: await send("Root") });
  // Only the first read fails. The later ones go to the real list, so "Try again" can succeed.
  const listConversations = vi
    .fn(db.conversationList.listConversations)
    .mockRejectedValueOnce(new Error("disk"));
  holdLongTimers();
  await show(`?focusMessage=${reply}`, { conversationList: { ...db.conversationList, listConversations } });
  await page.getByTestId("relation-focus").getByText("Answer", { exact: true }).click({ button: "right" });
  await menuItem("Organize").click();
  // A focus offers no combining, in this menu as in the sheet of actions.
  expect(menuItem("Merge").query()).toBeNull();
  await menuItem("Move").click();
  // The one linked message is the root, which goes along with its answer.
  await expect.element(page.getByTestId("move-together-note")).toHaveTextContent(/^1 linked/);
  await button("Try again").click();
  await button("Porto").click();
  await expect.element(page.getByTestId("relation-focus")).not.toBeInTheDocument();
  await button("Undo move").click();
  // The root was never chosen itself, so seeing it again shows that the undo brings back the whole
  // thread.
  await expect.element(timeline.getByText("Root", { exact: true })).toBeVisible();
});

test("four favourites show three chips and the way to all, which leads back to the chosen one", async () => {
  const { db, send, show } = await openScene();
  const first = await send("Far up");
  await db.marks.setMessageMark(first, "favorite", true);
  // Eighty messages push the first one far out of view, so that coming back to it needs a real
  // jump.
  for (let count = 0; count < 80; count++) await send(`Note ${count}.`);
  await show();
  await chooseOption("Select");
  // These three and the one marked beforehand make four: three chips and "+1" for the rest.
  for (const count of [77, 78, 79]) await row(`Note ${count}`).click();
  await button("Favorite 3").click();
  await expect.element(page.getByTestId("favorite-chips-more")).toHaveTextContent("+1");
  expect(chips.all()).toHaveLength(3);

  // The list of favourites must show the words as they are now, so the button is looked for by the
  // new text.
  await db.editMessage({ messageId: first, text: "Further up" });
  await button("See all in the timeline, 4").click();
  await button("Further up").click();
  await expect.element(timeline.getByText("Further up", { exact: true })).toBeInViewport();
});

test("favourites aren't deleted unasked when the question finds no place beside its button", async () => {
  const { db, id, send, show } = await openScene();
  for (const text of ["A", "B", "C", "D"]) await db.marks.setMessageMark(await send(text), "favorite", true);
  await show();
  await button("See all in the timeline, 4").click();
  await button("Select").click();
  await page.getByTestId("favorite-bubble").first().click();
  await expect.element(button("Delete")).toBeEnabled();
  // The element is taken while it can still be found: once it isn't displayed, a search by role no
  // longer finds it, and a pointer couldn't press it.
  const remove = button("Delete").element() as HTMLElement;
  remove.style.display = "none";
  remove.click();
  expect(await answerShownAlert()).toBe("Delete Message?");
  // Up to five messages are asked for and four come back, so none was deleted by the press alone.
  expect(await db.messages.getLatestMessages(id, 5)).toHaveLength(4);
});

test("the pinned banner goes to each pin in turn, turns by the arrow keys, and unpins", async () => {
  const { db, send, show } = await openScene();
  for (const text of ["One", "Two", "Three"]) await db.marks.setMessageMark(await send(text), "pin", true);
  await show();
  await expect.element(pinned).toHaveAccessibleName("Pinned 1/3: One");
  pinned.element().focus();
  // Two steps up from 1 of 3 end at 2 of 3, so the order goes round by way of 3 of 3.
  await userEvent.keyboard("{ArrowUp}{ArrowUp}");
  await expect.element(pinned).toHaveAccessibleName("Pinned 2/3: Two");
  // A press goes to the pin that is shown and moves the banner on to the next one.
  await pinned.click();
  await expect.element(pinned).toHaveAccessibleName("Pinned 3/3: Three");
  await pinned.click({ button: "right" });
  await button("Unpin").click();
  // Three was shown and is unpinned, so two pins are left and the banner falls back to the last of
  // them.
  await expect.element(pinned).toHaveAccessibleName("Pinned 2/2: Two");
});
