import { whenOpen } from "../../tools/device.ts";
import { field } from "../support/writing.ts";
import { type Walker, walk } from "./walker.ts";

/** What the screens say when a command fails, and the page that follows an error while drawing. */
walk("failures", async ({ page, find, press, stop, leave, focusIsOn }) => {
  const retry = find("button", "Try again");
  await page.evaluate(() => {
    const fail = () => Promise.reject(new Error("Broken for the test"));
    const { db } = orvelline;
    Object.assign(db, { sendMessage: fail });
    Object.assign(db.search, { searchGlobal: fail });
  });
  await press("button", "More creation options");
  await press("button", "Wide search");
  await page.getByTestId("search-close").waitFor();
  await find("searchbox").fill("train");
  await retry.waitFor();
  await stop("failed search", find("searchbox"));
  await leave("failed search", find("button", "More creation options"));

  await press("button", /^Pinned, Lisbon in April/);
  await field(page).fill("Unsent");
  await press("button", "Send message");
  await page.getByTestId("composer-error").waitFor();
  await stop("failed send", field(page));
  await press("button", "Back");
  await focusIsOn("after failed send", find("button", /^Pinned, Lisbon in April/));

  await page.evaluate(() => {
    orvelline.db.events.subscribe = () => {
      throw new Error("Broken for the test");
    };
  });
  await press("button", /^Pinned, Lisbon in April/);
  await page.getByTestId("recovery-surface").waitFor();
  await stop("recovery", find("heading"));
});

/** The offer of an update, and the pages that stand in the app's place. */
async function walkNotices({
  app,
  page,
  find,
  press,
  enter,
  stop,
  screen,
  focusIsOn,
}: Walker): Promise<void> {
  await page.workers()[0]?.evaluate(() => void setTimeout(() => self.close()));
  await find("button", "Start again").waitFor();
  await stop("stopped store", find("heading"));
  await Promise.all([page.waitForEvent("load"), press("button", "Start again")]);
  await whenOpen(page);

  const other = await app.open();
  await other.getByRole("button", { name: "Use here" }).click();
  await whenOpen(other);
  await other.close();
  await stop("open elsewhere", find("heading", "Orvelline is open elsewhere"));
  await Promise.all([page.waitForEvent("load"), press("button", "Use here")]);

  // A page that loads just as the worker takes over has no controller.
  await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}));
  // To the browser, the same script at another address is a new version.
  await page.evaluate(() => navigator.serviceWorker.register("/sw.js?next").then(() => {}));
  await find("button", "Update now").waitFor();
  await stop("new version", screen("index"));
  await enter(find("button", "Close"));
  await focusIsOn("after new version", screen("index"));
}

walk("notices", walkNotices, { serviceWorkers: "allow" });
