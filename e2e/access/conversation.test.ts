/*
 * Walks by keyboard and mouse through a conversation's timeline and then through a composer,
 * halting at named stops along the way. Both walks hand the walker the element that belongs to a
 * stop. The steps build on each other, so their order matters: the composer walk works on a draft,
 * reloads with another kind of field and ends at a conversation that isn't available.
 */
import { whenOpen } from "../../tools/device.ts";
import { field, message } from "../support/writing.ts";
import { LAST, openShowcase } from "./showcase.ts";
import { walk } from "./walker.ts";

walk("the timeline", async (walker) => {
  const { page, find, press, stop, leave, screen, rest } = walker;
  await openShowcase(walker);
  await stop("conversation", screen("conversation/[id]"));
  const focused = page.locator('[data-testid="timeline-list"] :focus');
  // The loop ends only once the focused element holds the text, so the texts must be listed in the
  // order in which they are met going up from the last message.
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
  // The colour picker was opened from the customization, so the two are left in reverse order,
  // each with the button that opened it.
  await leave("colour picker", find("button", "Pick a custom colour"));
  await leave("customization", find("button", "Conversation options"));
  await leave("conversation", find("button", /^Pinned, Lisbon in April/));
});

walk("the composer", async (walker) => {
  const { app, page, find, press, stop, leave } = walker;
  await press("button", /^Birthday speech/);
  // The draft, which is to be selected, arrives later than the field.
  await field(page).and(page.locator('[aria-busy="false"]')).click();
  await page.keyboard.press("ControlOrMeta+a");
  await stop("selection tools", field(page));
  for (const tools of ["Format", "Lines"]) {
    await press("button", tools);
    await stop(`${tools} tools`, field(page));
    await leave(`${tools} tools`, field(page));
  }
  await page.keyboard.press("End");
  // The @ is typed after a space, as a word of its own, and brings up the mentions; the Backspace
  // below takes it out again before the tools are opened.
  await page.keyboard.type(" @");
  await page.getByTestId("mention-list").getByText("@The plan").waitFor();
  await stop("mentions", field(page));
  await page.keyboard.press("Backspace");
  await page.getByTestId("composer-tools-trigger").click();
  await stop("composer tools", find("dialog"));
  await press("button", "Scan document");
  await page.getByTestId("scan-permission").waitFor();
  await stop("scan panel", find("button", "Back"));
  await leave("scan panel", find("button", "Expand editor"));
  await press("button", "Expand editor");
  await stop("expanded composer", field(page));
  await leave("expanded composer", field(page));
  // 2,100 times five characters makes 10,500, put in at once rather than key by key.
  await page.keyboard.insertText("long ".repeat(2_100));
  await stop("text that is too long", field(page));
  await field(page).clear();

  // Written before the reload, so that the app finds it as it starts, and taken out again once the
  // plain field has been walked.
  await page.evaluate(() => orvelline.Storage.setItemSync("orvelline.development.field", "plain"));
  await page.reload();
  await field(page).fill("Plain");
  await press("button", "Formatting");
  await stop("formatting panel", field(page));
  await press("button", "Close formatting");
  await page.evaluate(() => orvelline.Storage.removeItemSync("orvelline.development.field"));

  await page.goto(`${app.server.origin}/conversation/gone`);
  await (await whenOpen(page)).getByText(/available/).waitFor();
  await stop("missing conversation", walker.screen("conversation/[id]"));
});
