/*
 * Drives the app by keys, and by mouse where the two meet, and checks after each step where the
 * focus is. The helpers read the name of the focused element and press a key until the wanted name
 * comes up, so the tests depend on names and on no fixed number of Tabs. On top of that, choose
 * walks through a message's menu and activate presses a control. The tests go on from the focus
 * the step before has left, so a lost focus shows up as a name that never comes.
 */
import type { Locator, Page } from "playwright-core";
import { expect, it } from "vitest";
import { startSite, startWriting } from "../support/app.ts";
import { expectConversation } from "../support/expectations.ts";
import { button, firstNote, goHome, press, row, screen, writeConversation } from "../support/screens.ts";
import { chooseAction, field, message, reply, write } from "../support/writing.ts";

/** The spoken name of whatever has the focus; empty once it is lost. */
const focusedName = (page: Page) =>
  page.evaluate(() => {
    const focused = document.activeElement;
    // A label wins over the text, and text counts for buttons alone. With the focus on the body,
    // which has no label, the result is empty, so a name that is awaited can't match by accident
    // of the page's whole text.
    return focused?.ariaLabel ?? (focused?.matches("button, [role=button]") ? focused.textContent : "");
  });

const expectFocusOn = (page: Page, name: RegExp) => expect.poll(() => focusedName(page)).toMatch(name);

/** Goes round until the focus gets there: what has the name may only come a moment later. */
async function pressUntilFocused(page: Page, key: string, name: RegExp): Promise<void> {
  // The name is read before the key is pressed and that same name is returned, so a match ends the
  // round without a further press and the focus stays. If the name fits at once, no key is pressed
  // at all.
  async function step(): Promise<string> {
    const focused = await focusedName(page);
    if (!name.test(focused)) await page.keyboard.press(key);
    return focused;
  }
  // The short interval sets the pace of the presses, as each poll presses once at most.
  await expect.poll(step, { interval: 10 }).toMatch(name);
}

/** Tabs to a control and presses it. */
async function activate(page: Page, name: RegExp, key = "Tab"): Promise<void> {
  // Enter goes to whatever has the focus, so it may follow only once the name has matched.
  await pressUntilFocused(page, key, name);
  await page.keyboard.press("Enter");
}

/** Opens the menu of the focused message and goes through its rows. */
async function choose(page: Page, ...rows: string[]): Promise<void> {
  // Enter on a message opens its menu. The rows are a path through it: "Write", "Edit" opens the
  // first and then picks in what it shows.
  await page.keyboard.press("Enter");
  for (const row of rows) {
    // A row of the next level may not be there yet, and arrows pressed before it came would walk
    // through the old level.
    await page.getByRole("menuitem", { name: row, exact: true }).waitFor();
    // Anchored at both ends, so that "Reply" doesn't stop at a longer name that begins with it.
    // The row goes into the pattern unescaped and has to be plain words.
    await pressUntilFocused(page, "ArrowDown", new RegExp(`^${row}$`));
    await page.keyboard.press("Enter");
  }
}

it("goes the whole way by keyboard alone", async () => {
  const page = await (await startSite()).open();
  const { keyboard } = page;
  // Needs the focus in the field already and doesn't put it there, so a step that fails to return
  // it is noticed here. The placeholder comes back once the field is empty, which tells that the
  // text has gone.
  const sendText = async (text: string) => {
    await expectFocusOn(page, /^Message$/);
    await keyboard.type(text);
    await keyboard.press("ControlOrMeta+Enter");
    await page.getByTestId("composer-placeholder").waitFor();
  };
  const actOn = async (name: RegExp, ...rows: string[]) => {
    // Backwards, because the messages come before the field in the order of focus.
    await pressUntilFocused(page, "Shift+Tab", name);
    await choose(page, ...rows);
  };
  // Waiting until the layer is gone keeps the next key from landing in it.
  const escapeFrom = async (shown: Locator) => {
    await keyboard.press("Escape");
    await shown.waitFor({ state: "detached" });
  };

  await page.getByTestId("intro-skip").waitFor();
  await activate(page, /^Skip/);
  await expectConversation(page, []);
  await pressUntilFocused(page, "Tab", /^Message$/);
  await sendText("Paint the shed");
  await actOn(/^Paint the shed/, "Write", "Edit");
  await page.getByTestId("edit-message-bubble").waitFor();
  // The edit begins with the caret behind the old text, so " green" makes "Paint the shed green"
  // and replaces nothing.
  await sendText(" green");
  await page.getByTestId("edit-message-bubble").waitFor({ state: "detached" });
  await message(page, "Paint the shed green").waitFor();
  for (const [action, view] of [
    ["Reply", "relation-focus"],
    ["Continue", "continue-focus"],
  ] as const) {
    // Both rounds start from the same message; the notes they add begin with "Reply" and
    // "Continue" and so don't match the pattern.
    await actOn(/^Paint the shed green/, "Write", action);
    await page.getByTestId(`${view}-list`).waitFor();
    await sendText(`${action} by keys`);
    await message(page, `${action} by keys`).waitFor();
    await escapeFrom(page.getByTestId(view));
  }
  await activate(page, /^Back$/, "Shift+Tab");
  await page.getByTestId("conversation-screen").waitFor({ state: "detached" });
  await screen(page, "index").getByText("Untitled").waitFor();

  await activate(page, /^New conversation$/);
  await firstNote(page).waitFor();
  await keyboard.type("Buy brushes");
  await keyboard.press("ControlOrMeta+Enter");
  await expectConversation(page, ["Buy brushes"]);
  await escapeFrom(page.getByTestId("conversation-screen"));
  await row(page, "Buy brushes").waitFor();

  await pressUntilFocused(page, "Tab", /^Search/);
  await keyboard.type("brushes");
  await page.getByTestId("search-result").first().waitFor();
  // From the search field ArrowDown leads into the hits. The wait before it matters, as there is
  // nothing to step to until a result stands there.
  await activate(page, /brushes/, "ArrowDown");
  await expectConversation(page, ["Buy brushes"]);
  await escapeFrom(page.getByTestId("conversation-screen"));

  await activate(page, /^Open personal space$/, "Shift+Tab");
  await activate(page, /^Settings\./, "Tab");
  await pressUntilFocused(page, "Tab", /^System/);
  // In a group of radio buttons an arrow moves the choice along with the focus, so no Enter is
  // needed to get from "System" to "Light".
  await keyboard.press("ArrowRight");
  await page.getByRole("radio", { name: "Light", checked: true }).waitFor();
  await escapeFrom(page.getByTestId("settings-apply"));
  // The first Escape closes the settings, this one the personal space, and the focus has to be
  // back on the button that opened it.
  await keyboard.press("Escape");
  await button(page, "Open personal space").and(page.locator(":focus")).waitFor();
});

it("carries out and undoes a message's actions by keyboard alone, and never loses the focus", async () => {
  const { page, device, server } = await startWriting();
  await device.context.grantPermissions(["clipboard-read", "clipboard-write"], { origin: server.origin });
  const focusIsOn = (name: RegExp) => expectFocusOn(page, name);
  await write(page, "Paint the shed");
  // Two replies in a known order: "Green" is the first and "Or red" the second, which decides
  // below what is deleted and what is undone.
  await reply(page, "Paint the", "Green");
  await reply(page, "Paint the", "Or red");

  await field(page).focus();
  await pressUntilFocused(page, "Shift+Tab", /^Paint the shed/);
  await choose(page, "Select text");
  await focusIsOn(/^Select text$/);
  // Extends the selection to the end of the line. "Paint the shed" has 5 + 1 + 3 + 1 + 4 = 14
  // characters, the number shown next.
  await page.keyboard.press("Shift+End");
  await page.getByText("14 characters selected").waitFor();
  await pressUntilFocused(page, "Tab", /^Copy$/);
  // The word stands there only for a moment, so the page itself keeps watch.
  const confirmed = page.waitForFunction(() => document.activeElement?.ariaLabel === "Copied");
  // The watch starts together with the key press; started after it, it could miss the word.
  await Promise.all([confirmed, page.keyboard.press("Enter")]);
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe("Paint the shed");
  await page.keyboard.press("Escape");
  await focusIsOn(/^Paint the shed/);

  await activate(page, /^2 replies/);
  await focusIsOn(/^Replies · 2 replies$/);
  // ArrowUp from the heading reaches the last reply first, so it is "Or red" that goes. The focus
  // then moves to the one left, now "Reply 1 of 1".
  await pressUntilFocused(page, "ArrowUp", /^Reply 2 of 2/);
  await choose(page, "Delete");
  await activate(page, /^Delete$/);
  await focusIsOn(/^Reply 1 of 1/);
  await page.keyboard.press("Escape");
  await focusIsOn(/^1 reply/);

  await page.keyboard.press("Enter");
  await focusIsOn(/^Replies · 1 reply$/);
  await pressUntilFocused(page, "ArrowUp", /^Reply 1 of 1/);
  // Undoing takes the message away and puts its words back into the field, with the focus there.
  // "Green" also proves that the deletion above took the other reply.
  await choose(page, "Undo reply");
  await focusIsOn(/^Message$/);
  await expect.poll(() => field(page).textContent()).toBe("Green");
  await message(page, "Green").waitFor({ state: "detached" });
});

it("what is typed or pasted after a hit of the search was opened is written, whoever opened it", async () => {
  const { page, device, server } = await startWriting();
  await device.context.grantPermissions(["clipboard-read", "clipboard-write"], { origin: server.origin });
  // Filled ahead of the searches, so that the paste below needs no copying, which would move the
  // focus.
  await page.evaluate(() => navigator.clipboard.writeText(", also pasted"));
  const hit = page.getByTestId("search-result");
  const search = async () => {
    await goHome(page);
    await page.getByTestId("home-search-input").click();
    await page.keyboard.type("needle");
    await hit.waitFor();
  };
  // Compares the whole text of the field. The draft outlives each way home and back, so the
  // expected text grows from step to step.
  const expectTyped = (text: string) => expect.poll(() => field(page).textContent()).toBe(text);
  await write(page, "Find the needle");

  await search();
  // Opened by mouse, the field gets the focus; opened by keys, as below, the found message has it.
  // Typing has to reach the field in both cases.
  await hit.click();
  await expectFocusOn(page, /^Message$/);
  await page.keyboard.type(" by mouse");
  await expectTyped(" by mouse");

  const openByKeys = async () => {
    await search();
    await activate(page, /needle/, "ArrowDown");
    await expectFocusOn(page, /^Find the needle/);
  };
  await openByKeys();
  await page.keyboard.type(", by keys");
  await expectTyped(" by mouse, by keys");
  await openByKeys();
  await page.keyboard.press("ControlOrMeta+v");
  await expectTyped(" by mouse, by keys, also pasted");
  // The typing has moved the focus to the field, and from there the keys still have to lead back
  // to the message and its menu.
  await pressUntilFocused(page, "Shift+Tab", /^Find the needle/);
  await choose(page, "Write", "Reply");
  await page.getByTestId("relation-focus-list").waitFor();
});

it("with a mouse, what one types is written wherever the last click went; where keys lead, a blank presses", async () => {
  const { page } = await startWriting();
  await page.setViewportSize({ width: 1200, height: 800 });
  const { keyboard } = page;
  const menu = page.getByTestId("context-menu");
  // Ten pixels from the left edge of the message's box and twenty from its top, which hits the
  // space beside the words and not the words.
  const clickBeside = (text: string) => message(page, text).click({ position: { x: 10, y: 20 } });
  async function expectWritten(text: string) {
    // The first blank and the line break would open what has the focus.
    await keyboard.type(` so\n${text}?`);
    // Takes the question mark off again, which shows that Backspace reaches the field as well.
    // What remains for "after a move" is " so", a line break and "after a move".
    await keyboard.press("Backspace");
    await expect.poll(() => field(page).textContent()).toBe(` so\n${text}`);
    // Empties the field, since the next call compares the whole text.
    await keyboard.press("ControlOrMeta+a");
    await keyboard.press("Delete");
  }
  // A second conversation, which the move below needs as its destination.
  await write(page, "Elsewhere");
  await goHome(page);
  await writeConversation(page, "Tram 28", "Ask the driver", "Move me", "Delete me");
  await row(page, "Tram 28").click();
  await expectFocusOn(page, /^Message$/);

  await clickBeside("Ask the driver");
  await expectWritten("beside a bubble");

  await chooseAction(page, "Move me", "Organize", "Move");
  await button(page, "Move 1").click();
  await page.getByTestId("destination-row").first().click();
  await message(page, "Move me").waitFor({ state: "detached" });
  await page.getByTestId("move-destination-sheet").waitFor({ state: "detached" });
  await expectWritten("after a move");

  await press(page, "composer-tools-trigger", "composer-tools-tool-delete");
  await page.getByRole("checkbox", { name: /^Delete me/ }).click();
  await button(page, "Delete 1").click();
  await button(page, "Delete").click();
  await page.getByTestId("merge-selection-bar").waitFor({ state: "detached" });
  await expectWritten("after a selection");

  await press(page, "composer-tools-trigger", "composer-tools-tool-delete");
  await page.getByTestId("merge-selection-bar").waitFor();
  // Ends the selection without deleting, the other way out of the same bar.
  await keyboard.press("Escape");
  await page.getByTestId("merge-selection-bar").waitFor({ state: "detached" });
  await expectWritten("after a selection that was given up");

  await button(page, "Conversation info").click();
  await page.getByTestId("reveal-close-scrim").waitFor();
  await page.mouse.click(100, 400);
  await page.getByTestId("reveal-close-scrim").waitFor({ state: "detached" });
  await expectWritten("after the info");

  await message(page, "Ask the driver").getByText("Ask").click({ button: "right" });
  await menu.waitFor();
  // These words must go nowhere. The check after the menu expects exactly " so" and a line break,
  // so any letter that had slipped into the field would show.
  await keyboard.type("under a menu");
  await keyboard.press("Escape");
  await menu.waitFor({ state: "detached" });
  await expectWritten("");

  await clickBeside("Ask the driver");
  // One arrow key hands the lead to the keys. From then on Space presses what has the focus and
  // opens the menu, where after a click it would have written a blank.
  await keyboard.press("ArrowUp");
  await keyboard.press("Space");
  await menu.waitFor();
  await expect.poll(() => field(page).textContent()).toBe("");
});

it("at a desk a click beside the app's column closes what is on top, and the focus returns", async () => {
  const { page } = await startWriting();
  await page.setViewportSize({ width: 1200, height: 800 });
  // With a window 1200 wide this point lies to the left of the app's column.
  const clickBeside = () => page.mouse.click(100, 400);
  await write(page, "Tram 28");
  await message(page, "Tram 28").getByText("Tram 28").click({ button: "right" });
  await page.getByTestId("context-menu").waitFor();
  await clickBeside();
  await page.getByTestId("context-menu").waitFor({ state: "detached" });
  await expectFocusOn(page, /^Message$/);

  await goHome(page);
  // Pairs of a button and the test id of what it opens. The button's name serves twice, as the
  // focus has to come back to the same button.
  for (const [name, shown] of [
    ["Activity calendar", "reveal-close-scrim"],
    ["New conversation", "js-sheet"],
    ["Open personal space", "profile-foreground-dismiss"],
  ] as const) {
    await button(page, name).click();
    await page.getByTestId(shown).waitFor();
    await clickBeside();
    await page.getByTestId(shown).waitFor({ state: "detached" });
    await expectFocusOn(page, new RegExp(name));
  }
});
