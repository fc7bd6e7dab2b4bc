/*
 * Takes a walker through conversations: the timeline, the actions on a message, moving, merging
 * and favourites, and the composer. The walks expect the home on the screen, as access.test.ts
 * provides it, and begin by pressing a conversation in its list. From there they go from stop to
 * stop, naming the element that belongs to each. Two of them reach a message's menu through a
 * small helper that opens it anew for every action.
 */
import { whenOpen } from "../../tools/device.ts";
import { field, message } from "../support/writing.ts";
import type { Walker } from "./walker.ts";

const LAST = "still holds";

/**
 * The last message's presence shows that the timeline is drawn, so the steps after it can focus or
 * click that message.
 */
async function openShowcase({ page, press }: Walker): Promise<void> {
  await press("button", /^Pinned, Lisbon in April/);
  await message(page, LAST).waitFor();
}

export async function walkTimeline(walker: Walker): Promise<void> {
  const { page, find, press, stop, leave, screen, rest } = walker;
  await openShowcase(walker);
  await stop("conversation", screen("conversation/[id]"));
  const focused = page.locator('[data-testid="timeline-list"] :focus');
  // Nothing but a match ends the loop: a text that lies below the focus would never be met, so the
  // list further down runs from the bottom of the timeline upwards.
  async function goUpTo(text: string) {
    while (!(await focused.textContent())?.includes(text)) await page.keyboard.press("ArrowUp");
  }
  await message(page, LAST).focus();
  for (const text of ["Grey jumper", "So leave room", "Night train", "get lost in Alfama"]) {
    await goUpTo(text);
    await stop(`conversation at "${text}"`, focused);
  }
  await page.getByTestId("reply-summary").first().press("Enter");
  await page.getByTestId("relation-focus-list").waitFor();
  await stop("replies", page.getByTestId("relation-focus"));
  await leave("replies", page.getByTestId("reply-summary").first());
  await page.getByTestId("go-to-latest").click();
  await rest();
  await walker.focusIsOn("after the way to the latest", screen("conversation/[id]"));

  await press("button", "Conversation options");
  await press("menuitem", "Customize");
  await stop("customization", find("dialog"));
  await press("button", "Pick a custom colour");
  await stop("colour picker", find("dialog", "Colour"));
  await leave("colour picker", find("button", "Pick a custom colour"));
  await leave("customization", find("button", "Conversation options"));
  await leave("conversation", find("button", /^Pinned, Lisbon in April/));
}

export async function walkMessageActions(walker: Walker): Promise<void> {
  const { page, find, press, stop, leave, rest } = walker;
  const cell = message(page, LAST);
  // Waits for rest, opens the menu by a right click on the message's text and presses the entries
  // in order, so `choose("Write", "Reply")` goes through the submenu. Without entries the menu
  // stays open for the caller.
  async function choose(...entries: string[]) {
    await rest();
    await message(page, LAST).getByText(LAST).click({ button: "right" });
    for (const entry of entries) await press("menuitem", entry);
  }
  await openShowcase(walker);

  await choose();
  await stop("message's menu", find("dialog"));
  await press("menuitem", "Write");
  await stop("message's submenu", find("menuitem", "Write"));
  // Playwright clicks an element's centre by default; the corner keeps the click off a menu that
  // lies over the scrim.
  await page.getByTestId("context-menu-scrim").click({ position: { x: 1, y: 1 } });
  await walker.focusIsOn("after message's menu", cell);
  await choose("Copy");
  await page.getByTestId("undo-feedback").waitFor();
  await stop("banner", cell);
  await page.evaluate(() => watcher.letTimePass());
  await choose("Delete");
  await stop("question before deleting", find("alertdialog"));
  await leave("question before deleting", cell);

  await choose("Select text");
  await stop("text selection", find("textbox", "Select text"));
  await page.keyboard.press("ControlOrMeta+a");
  await stop("selected text", find("textbox", "Select text"));
  await press("button", "Derive");
  await stop("derived conversation", find("textbox", "Conversation title"));
  await leave("derived conversation", cell);

  for (const action of ["Reply", "Continue", "Edit"]) {
    await choose("Write", action);
    // Fits whichever view the action opens: an id that ends in `-focus-list`, or exactly
    // `edit-message-bubble`.
    await page.getByTestId(/-focus-list$|^edit-message-bubble$/).waitFor();
    await stop(`${action} focus`, field(page));
    await leave(`${action} focus`, field(page));
  }
}

export async function walkOrganizing(walker: Walker): Promise<void> {
  const { page, find, press, stop, leave, rest, screen } = walker;
  const cell = message(page, LAST);
  // Goes by keyboard alone: Enter on the message opens its menu, then Enter on `Organize` and on
  // the entry. A locator's `press` focuses its element first, so no click is needed.
  async function choose(entry: string) {
    await rest();
    await cell.press("Enter");
    for (const name of ["Organize", entry]) await find("menuitem", name).press("Enter");
  }
  await openShowcase(walker);

  await choose("Move");
  await stop("selection", find("checkbox", new RegExp(LAST)));
  await press("button", "Move 1");
  await stop("destinations", find("dialog"));
  await leave("destinations", find("button", "Move 1"));
  // The selection is still there after the destinations are left; Escape ends it before the next
  // `choose` starts from the message again.
  await page.keyboard.press("Escape");

  await choose("Merge");
  // The message whose menu was used is already ticked, so the last row still unticked makes two,
  // which the name `Combine 2` below relies on.
  await page.locator('[data-testid="selection-row"][aria-checked="false"]').last().press("Space");
  await find("button", "Combine 2").press("Enter");
  await stop("combined message's preview", page.getByTestId("merge-native-content"));
  await press("button", "Edit");
  await stop("combined message's editor", find("textbox", "Combined message"));
  await press("button", "Combine messages");
  await cell.getByTestId("merge-provenance").press("Enter");
  await stop("originals", find("button", "Close").last());
  await leave("originals", cell.getByTestId("merge-provenance"));

  // Swapping the first part of the path keeps the conversation's id, so this opens the favourites
  // of the same conversation. The page loads anew, hence the wait for `whenOpen`.
  await page.goto(page.url().replace("/conversation/", "/conversation-favorites/"));
  await (await whenOpen(page)).getByTestId("favorite-bubble").first().waitFor();
  await stop("favourites", screen("conversation-favorites/[id]"));
  await press("button", "Select");
  await stop("picking favourites", find("button", "Done"));
}

export async function walkComposer(walker: Walker): Promise<void> {
  const { app, page, press, stop, leave } = walker;
  await press("button", /^Birthday speech/);
  await field(page).click();
  await page.keyboard.press("ControlOrMeta+a");
  await stop("selection tools", field(page));
  for (const tools of ["Format", "Lines"]) {
    await press("button", tools);
    await stop(`${tools} tools`, field(page));
    await leave(`${tools} tools`, field(page));
  }
  await page.keyboard.press("End");
  await page.getByTestId("composer-tools-trigger").click();
  await stop("composer tools", field(page));
  await press("button", "Scan document");
  await page.getByTestId("scan-permission").waitFor();
  await stop("scan panel", field(page));
  await leave("scan panel", field(page));
  await press("button", "Expand editor");
  await stop("expanded composer", field(page));
  await leave("expanded composer", field(page));
  // Five characters 2,100 times, so 10,500 in one insertion without key presses; the field is
  // cleared before the reload below.
  await page.keyboard.insertText("long ".repeat(2_100));
  await stop("text that is too long", field(page));
  await field(page).clear();

  // The key has to be in storage before the reload, so that the app starts with the plain field.
  await page.evaluate(() => orvelline.Storage.setItemSync("orvelline.development.field", "plain"));
  await page.reload();
  await field(page).fill("Plain");
  await press("button", "Formatting");
  await stop("formatting panel", field(page));
  await press("button", "Close formatting");
  // The same walker goes on to other walks, which would otherwise start with this setting too.
  await page.evaluate(() => orvelline.Storage.removeItemSync("orvelline.development.field"));

  await page.goto(`${app.server.origin}/conversation/gone`);
  await (await whenOpen(page)).getByText(/available/).waitFor();
  await stop("missing conversation", walker.screen("conversation/[id]"));
}
