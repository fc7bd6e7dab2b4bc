/*
 * Walks what can be done with the showcase's newest message. The first walk opens its menu with
 * the right mouse button, the second with the keyboard, and each has its own `choose` for this.
 * Both come back to the same message between actions, so an action must be closed or ended before
 * the next `choose`. The second walk ends on the favourites' page, which it loads by its address.
 */
import { whenOpen } from "../../tools/device.ts";
import { field, message } from "../support/writing.ts";
import { LAST, openShowcase } from "./showcase.ts";
import { walk } from "./walker.ts";

walk("a message's actions", async (walker) => {
  const { page, find, press, stop, leave, rest } = walker;
  const cell = message(page, LAST);
  // Opens the menu and presses the entries in turn, so "Write", "Reply" goes through a submenu.
  // Without entries the menu is left open for the caller.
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
  // A click lands in the middle of an element unless told otherwise, and there the menu may lie
  // over the scrim; the corner is free.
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
    // The pattern covers two kinds of view: one whose id ends in "-focus-list", and the bubble for
    // editing.
    await page.getByTestId(/-focus-list$|^edit-message-bubble$/).waitFor();
    await stop(`${action} focus`, field(page));
    await leave(`${action} focus`, field(page));
  }
});

walk("moving, combining and favourites", async (walker) => {
  const { page, find, press, enter, stop, leave, screen } = walker;
  const cell = message(page, LAST);
  async function choose(entry: string) {
    await enter(cell);
    for (const name of ["Organize", entry]) await find("menuitem", name).press("Enter");
  }
  await openShowcase(walker);

  await choose("Move");
  await stop("selection", find("checkbox", new RegExp(LAST)));
  await press("button", "Move 1");
  await stop("destinations", find("dialog"));
  await leave("destinations", find("button", "Move 1"));
  // Ends the selection, as the next `choose` has to open the message's menu again.
  await page.keyboard.press("Escape");

  await choose("Merge");
  // The message the menu was opened on is already chosen. The last row not yet checked makes it
  // two, which the button shows as "Combine 2".
  await page.locator('[data-testid="selection-row"][aria-checked="false"]').last().press("Space");
  await find("button", "Combine 2").press("Enter");
  await stop("combined message's preview", page.getByTestId("merge-native-content"));
  await press("button", "Edit");
  await stop("combined message's editor", find("textbox", "Combined message"));
  await press("button", "Combine messages");
  await enter(cell.getByTestId("merge-provenance"));
  await stop("originals", find("button", "Close").last());
  await leave("originals", cell.getByTestId("merge-provenance"));

  // The conversation's id stays in the address: "/conversation/7" becomes
  // "/conversation-favorites/7". The page loads anew, so the app must be open again before the
  // bubbles are looked for.
  await page.goto(page.url().replace("/conversation/", "/conversation-favorites/"));
  await (await whenOpen(page)).getByTestId("favorite-bubble").first().waitFor();
  await stop("favourites", screen("conversation-favorites/[id]"));
  await press("button", "Select");
  await stop("picking favourites", find("button", "Done"));
});
