/*
 * Walks the home's list with its filter, selection, preview and undo, then the bar for writing and
 * searching, and last the search screen. The three walks share nothing, as `walk` starts an app
 * and fills a notebook for each. Within a walk the order counts: a step relies on the focus and
 * the open layers that the step before left behind, and `leave` checks that Escape hands the focus
 * back to the right control.
 */
import { walk } from "./walker.ts";

walk("the home's list", async ({ page, find, press, stop, screen, leave, focusIsOn }) => {
  const filter = find("button", /^Filter conversations/);
  // A locator is looked up anew at each use, so this one also finds the row that comes back after
  // the deletion and its undo.
  const row = find("button", /^Birthday speech/);
  await row.waitFor();
  await stop("home", screen("index"));

  await filter.click();
  // The name matters: `focusIsOn` expects motion at "filter menu" when motion isn't reduced, so a
  // renamed stop would lose that check.
  await stop("filter menu", find("dialog"));
  await press("menuitemcheckbox", "Archived");
  await find("button", /^Archived, Tax return/).waitFor();
  await stop("archive", filter);
  await press("button", /^Archived, Tax return/);
  await stop("archived conversation", screen("conversation/[id]"));
  await leave("archived conversation", find("button", /^Archived, Tax return/));
  await leave("archive", screen("index"));

  await filter.click();
  await press("menuitem", "Select");
  await press("checkbox", /^Birthday speech/);
  await stop("selection", find("checkbox", /^Birthday speech/));
  await press("button", "Duplicate 1");
  await stop("callout", find("dialog"));
  await leave("callout", find("button", "Duplicate 1"));
  await press("button", "Delete 1");
  await stop("selection's question", find("button", "Delete"));
  await press("button", "Cancel");
  await focusIsOn("after selection's question", find("button", "Cancel selection"));
  await press("button", "Cancel selection");
  await focusIsOn("after selection", row);

  await press("button", /^Birthday speech/, "right");
  await stop("row's preview", find("dialog"));
  await leave("row's preview", row);
  await press("button", /^Birthday speech/, "right");
  await press("menuitem", "Delete");
  await press("button", "Move to Recycle Bin");
  await page.getByTestId("undo-feedback").waitFor();
  // The deleted row can't hold the focus, so whichever conversation has it now will do.
  await stop("undo banner", page.locator("[data-conversation-id]:focus"));
  await press("button", "Undo");
  await row.waitFor();
  await focusIsOn("after undo", page.locator("[data-conversation-id]:focus"));
});

walk("the entry bar", async ({ page, find, press, stop, leave }) => {
  const grabber = find("button", "More creation options");
  await press("button", "New conversation");
  await stop("new conversation", find("textbox", "First note"));
  await page.keyboard.insertText("A first note");
  await stop("new conversation with a note", find("textbox", "First note"));
  await find("textbox", "First note").clear();
  await leave("new conversation", find("button", "New conversation"));

  await find("searchbox").fill("train");
  // Without this wait the stop could examine the bar before its hits are there.
  await page.getByTestId("search-result").first().waitFor();
  await stop("entry bar with hits", find("searchbox"));
  await leave("entry bar", grabber);
  await grabber.click();
  await stop("entry bar's tray", grabber);
  await press("button", "Wide search");
  await page.getByTestId("search-close").waitFor();
  await find("searchbox").fill("train");
  await page.getByTestId("search-result").first().waitFor();
  await stop("wide search", find("searchbox"));
  await leave("wide search", grabber);
});

walk("the search screen", async ({ app, page, find, stop, leave, screen }) => {
  // This loads the page anew, so the walk waits for a known conversation before it examines
  // anything.
  await page.goto(`${app.server.origin}/search`);
  await page.getByText("Lisbon in April").waitFor();
  await stop("search", find("searchbox"));
  await find("searchbox").fill("xylophone");
  await stop("search without hits", find("searchbox"));
  await find("searchbox").fill("lisbon");
  await page.getByTestId("search-result").first().waitFor();
  await stop("search with hits", find("searchbox"));
  await leave("search", screen("index"));
});
