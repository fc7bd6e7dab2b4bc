/*
 * Follows a reader who looks for things and comes back to them: search with accents, the Recycle
 * Bin, a draft of a first note, and replies opened from a hit. The tests start at the home with
 * one note already written, and find runs a search there and names the conversations it hit.
 * Reloads and a killed page stand between writing and finding, so what counts is what the app has
 * stored.
 */
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { startWriting } from "../support/app.ts";
import { watchForHighlight, whenNoted } from "../support/expectations.ts";
import { button, firstNote, goHome, reloadAtRest, row, writeConversation } from "../support/screens.ts";
import { field, message, reply, send, type, write } from "../support/writing.ts";

const hits = (page: Page) => page.getByTestId("search-result");

async function startAtHome() {
  const app = await startWriting();
  await write(app.page, "The first thought");
  await goHome(app.page);
  return app;
}

/** Searches in the home's bar, and answers the conversations of the hits once there are so many. */
async function find(page: Page, word: string, count: number): Promise<string[]> {
  // Emptied first, so that even the same word is a change to the bar.
  await page.getByTestId("home-search-input").fill("");
  await page.getByTestId("home-search-input").fill(word);
  await expect.poll(() => hits(page).count()).toBe(count);
  const labels = await hits(page).evaluateAll((found) => found.map((hit) => hit.ariaLabel ?? ""));
  // A label such as "Message in Lisbon: …" is cut at its first colon. Sorting makes the answer
  // independent of the order of the hits.
  return labels.map((label) => label.split(":")[0] ?? "").sort();
}

it("finds a word with and without its accents, also after a stay in the Recycle Bin", async () => {
  const { page } = await startAtHome();
  // Tall enough to push the first note out of the window.
  const errands = [1, 2, 3, 4, 5].map((day) => `Day ${day}${"\nAn errand".repeat(7)}`);
  await writeConversation(page, "Lisbon", "Meet at the café by the river", ...errands);
  await writeConversation(page, "Work", "Send the estimate", "The cafe downstairs has closed");
  await writeConversation(page, "Garden", "Sow the dill");

  const both = ["Message in Lisbon", "Message in Work"];
  expect(await find(page, "cafe", 2)).toEqual(both);
  expect(await find(page, "CAFÉ", 2)).toEqual(both);

  const target = message(page, "Meet at the café");
  // The watch starts before the click, so that a highlight that soon fades is still caught.
  const highlighted = await watchForHighlight(page);
  await hits(page).filter({ hasText: "river" }).click();
  expect(await highlighted()).toContain("Meet at the café");
  // In sight means below the window's top edge and above the composer. If either has no box, the
  // defaults stand in: a missing message gives -1, a missing field gives 0, and both make this
  // false.
  const isInSight = async () => {
    const [top = -1, end = 0] = [(await target.boundingBox())?.y, (await field(page).boundingBox())?.y];
    return top > 0 && top < end;
  };
  await expect.poll(isInSight).toBe(true);
  await goHome(page);
  expect(await button(page, "Close Home entry").count()).toBe(0);

  await row(page, "Lisbon").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Delete" }).click();
  await button(page, "Move to Recycle Bin").click();
  await row(page, "Lisbon").waitFor({ state: "detached" });
  expect(await find(page, "café", 1)).toEqual(["Message in Work"]);
  await page.keyboard.press("Escape");

  // The offer to undo lies over the header, and doesn't outlast a reload.
  await reloadAtRest(page);
  await page.getByTestId("conversation-filter-trigger").click();
  await page.getByRole("menuitem", { name: "Recycle Bin" }).click();
  await button(page, "Lisbon, Erased in 30 days").click();
  await page.getByTestId("trash-reader").getByText("Meet at the café").waitFor();
  await button(page, "Restore").click();
  // Lisbon was the only conversation in the bin, so restoring it leaves the bin empty.
  await page.getByTestId("trash-empty-state").waitFor();
  await page.getByTestId("trash-close").click();

  await button(page, "More creation options").click();
  await button(page, "Wide search").click();
  await page.getByTestId("search-results").waitFor();
  // Typed on the keyboard without choosing a field, so the wide search must have taken the focus
  // itself.
  await page.keyboard.type("cafe");
  await hits(page).filter({ hasText: "river" }).click();
  await target.waitFor();
});

it("keeps a half-written first note over a reload and a killed page, until it is sent", async () => {
  const app = await startAtHome();
  const first = app.page;
  await button(first, "New conversation").click();
  await firstNote(first).fill("Half a");
  await first.reload();
  await button(first, "New conversation").click();
  await first.getByText("Draft restored").waitFor();
  // Goes wherever the focus is. The draft only becomes "Half a thought" if the caret stands at its
  // end.
  await first.keyboard.type(" thought");
  // A killed page gets no event in which it could still save, unlike a reloaded one, so the draft
  // has to be stored before the kill.
  await whenNoted(first, "Half a thought");
  await app.device.killRenderers();

  const page = await app.open();
  await button(page, "New conversation").click();
  // Nothing is typed here: the text of the new conversation comes from the draft alone.
  await button(page, "Create conversation").click();
  await message(page, "Half a thought").waitFor();
  await goHome(page);
  await page.reload();
  await button(page, "New conversation").click();
  // Sending used the draft up, and the reload shows that no stored copy of it is left.
  expect(await firstNote(page).inputValue()).toBe("");
});

it("a restart shows the replies that a hit led to, until they are closed; what is written then is a note", async () => {
  const { page } = await startAtHome();
  await writeConversation(page, "Lisbon", "Where to eat");
  await row(page, "Lisbon").click();
  await reply(page, "Where to eat", "At the café by the river");
  await goHome(page);
  await find(page, "café", 1);
  await hits(page).click();
  const replies = page.getByTestId("relation-focus");
  await replies.waitFor();
  await page.reload();
  await replies.waitFor();

  // Going back closes the replies, and the next reload must not bring them back.
  await page.goBack();
  await replies.waitFor({ state: "detached" });
  await type(page, "A new note");
  await page.reload();
  await expect.poll(() => field(page).textContent()).toBe("A new note");
  await send(page);
  // The conversation beneath open replies is inert. Finding the text in one that isn't shows that
  // it was sent as a note, not as another reply.
  await page
    .getByTestId("timeline-underlay")
    .and(page.locator(":not([inert])"))
    .getByText("A new note")
    .waitFor();
});
