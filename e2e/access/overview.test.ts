/*
 * Walks the tags and the calendar, which are opened from the home, and then the navigator, reached
 * through the tray of the entry bar. Questions about deleting are left with Escape in both walks,
 * so what they ask about is still there for the later steps.
 */
import { walk } from "./walker.ts";

walk("tags and the calendar", async ({ page, find, part, enter, press, stop, leave }) => {
  const row = find("button", /^Birthday speech/);
  await row.press("Shift+F10");
  await enter(find("menuitem", "Tags"));
  await part("tag-list").waitFor();
  await stop("tags", find("button", "Close"));
  await part("tag-name").fill("Family");
  await stop("new tag", part("tag-name"));
  await enter(find("button", "Delete: Travel"));
  await stop("tag's question", find("button", "Cancel"));
  // The tag must outlive this question, since the list is filtered by "Travel" at the end.
  await leave("tag's question", find("button", "Delete: Travel"));
  await leave("tags", row);

  const calendar = find("button", "Activity calendar");
  await enter(calendar);
  await part("home-calendar").waitFor();
  await stop("calendar", find("heading"));
  await enter(part("temporal-month-selector"));
  await stop("month picker", find("button", "Previous year"));
  await leave("month picker", part("temporal-month-selector"));
  await leave("calendar", calendar);

  await press("button", "Filter conversations");
  await press("menuitemcheckbox", "Travel");
  // The speech doesn't have the tag; once it is hidden, the filter has taken effect.
  await page.getByText("Birthday speech").waitFor({ state: "hidden" });
  await stop("list of one tag", find("button", /^Filter conversations/));
});

walk("the navigator", async ({ page, find, part, enter, stop, leave, focusIsOn }) => {
  // This follows the mark and not a certain card, so after the arrow key it means the next one.
  const card = part("conversation-spatial-navigator").locator('[aria-current="true"]');
  const grabber = find("button", "More creation options");
  await enter(grabber);
  await enter(find("button", "Timeline"));
  await stop("navigator", card);
  await page.keyboard.press("ArrowRight");
  await stop("navigator's next card", card);
  await enter(part("spatial-delete"));
  await stop("navigator's question", find("button", "Delete"));
  await leave("navigator's question", part("spatial-delete"));
  await part("spatial-title-search").fill("xylophone");
  await stop("navigator without hits", part("spatial-title-search"));
  // Closed by its button and not by Escape, hence `focusIsOn` in place of `leave`.
  await enter(part("spatial-close"));
  await focusIsOn("after navigator", grabber);
});
