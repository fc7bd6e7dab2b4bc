/*
 * Tests the browser's history and addresses against what the app shows. Back has to close one
 * layer after the other before it leaves a screen, and an address opened directly has to have the
 * home beneath it. Drafts are left unsent on purpose and compared after the steps, so a word lost
 * on the way is noticed. Most checks look at both the screen and the path, since one may change
 * before the other.
 */
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { startWriting } from "../support/app.ts";
import { expectConversation } from "../support/expectations.ts";
import { button, firstNote, goHome, reloadAtRest, row, screen } from "../support/screens.ts";
import { chooseAction, field, message, type, write } from "../support/writing.ts";

async function expectAt(page: Page, route: string, path: string): Promise<void> {
  await screen(page, route).waitFor();
  // Polled because the address may follow a moment after the screen is there.
  await expect.poll(() => new URL(page.url()).pathname).toBe(path);
}
const expectAtHome = (page: Page) => expectAt(page, "index", "/");

it("Back closes one thing at a time, also after a reload, and no step costs a word", async () => {
  const { page, path } = await startWriting();
  await write(page, "Plan the trip");
  // Typed and not sent; each later look at this conversation expects it in the field again.
  await type(page, "Half a thought");

  // The openers are functions, so that each acts in its turn, after the layer before it was
  // closed. The locators can be made at once, as they look for their element only when used.
  const layers = [
    { open: () => chooseAction(page, "Plan the"), shown: page.getByRole("menuitem").first() },
    {
      open: () => chooseAction(page, "Plan the", "Write", "Reply"),
      shown: page.getByTestId("relation-focus"),
    },
    {
      open: () => chooseAction(page, "Plan the", "Write", "Edit"),
      shown: page.getByTestId("edit-message-bubble"),
    },
  ];
  for (const { open, shown } of layers) {
    await open();
    await shown.waitFor();
    // One step back closes the layer and nothing else: the path stays that of the conversation.
    await page.goBack();
    await shown.waitFor({ state: "detached" });
    await expectAt(page, "conversation/[id]", path);
    await expectConversation(page, ["Plan the trip"], "Half a thought");
  }

  await chooseAction(page, "Plan the", "Write", "Reply");
  await page.getByTestId("relation-focus").waitFor();
  // Reloads with the reply still open. The layer is gone afterwards, and a single Back has to
  // reach the home, so its step in the history must not be left over.
  await page.reload();
  await expectConversation(page, ["Plan the trip"], "Half a thought");
  await page.goBack();
  await expectAtHome(page);
  await page.goForward();
  await expectConversation(page, ["Plan the trip"], "Half a thought");
  await goHome(page);

  await button(page, "New conversation").click();
  // Never sent either. The last line looks for it after the sheet was closed by Back, the profile
  // visited and the page reloaded.
  await firstNote(page).fill("Not begun yet");
  await page.goBack();
  await firstNote(page).waitFor({ state: "detached" });
  await page.getByTestId("open-profile-sidebar").click();
  await page.getByTestId("profile-section-settings").click();
  // First Back of two: it leads from the settings to the profile's own first page, and the next
  // one closes the drawer.
  await page.goBack();
  await page.getByTestId("profile-home").waitFor();
  // Until the app has renewed its guard in the history, a second Back would lead out of it.
  await page.waitForFunction(() => history.state?.orvelline.guard);
  await page.goBack();
  await page.getByTestId("profile-drawer-pane").waitFor({ state: "hidden" });
  await reloadAtRest(page);
  await expectAtHome(page);
  await button(page, "New conversation").click();
  expect(await firstNote(page).inputValue()).toBe("Not begun yet");
});

it("every address leads somewhere, with the home beneath it", async () => {
  const { page, server, path } = await startWriting();
  // A full load, so no step inside the app comes before the address.
  const visit = (address: string) => page.goto(server.origin + address);
  const gone = page.getByText("This conversation is no longer available.");
  await write(page, "Plan the trip");

  await visit("/search");
  await page.getByTestId("search-results").waitFor();
  await page.keyboard.type("trip");
  await page.getByTestId("search-result").filter({ hasText: "Plan the" }).last().click();
  await message(page, "Plan the trip").waitFor();
  // The way back to the search has to survive the reload, as the Back after it expects.
  await page.reload();
  await message(page, "Plan the trip").waitFor();
  await page.goBack();
  await expectAt(page, "search", "/search");
  await page.getByTestId("search-close").click();
  await expectAtHome(page);

  // An unknown message is reported, yet its conversation still opens.
  await visit(`${path}?focusMessage=unknown`);
  await page.getByText("This message is no longer available.").first().waitFor();
  await expectConversation(page, ["Plan the trip"]);
  await goHome(page);

  await visit("/conversation/unknown");
  await gone.waitFor();
  await goHome(page);

  await visit("/no/such/page");
  await expectAtHome(page);
  await row(page, "Plan the trip").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Delete" }).click();
  await button(page, "Move to Recycle Bin").click();
  await row(page, "Plan the trip").waitFor({ state: "detached" });
  // The address worked before the conversation was deleted. Now it has to say so and offer no
  // field to write in.
  await visit(path);
  await gone.waitFor();
  expect(await field(page).count()).toBe(0);
  await goHome(page);
  await expectAtHome(page);
});

it("with a mouse one types at once in a conversation", async () => {
  const { page } = await startWriting();
  const focused = page.locator(":focus");
  await write(page, "Plan the trip");
  await goHome(page);
  await row(page, "Plan the trip").click();
  // Has to be the field and the focused element in one; the typing after it goes ahead without a
  // click.
  await field(page).and(focused).waitFor();
  await page.keyboard.type("And the way back");
  await expectConversation(page, ["Plan the trip"], "And the way back");
});
