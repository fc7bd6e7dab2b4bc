/*
 * Walks what reaches the app from outside, and two parts of the first use. A small local server
 * stands for the linked site, and the `network` option leads the app's request for the link to it,
 * so the card needs no real site. The first walk writes and sends a link, clears the cache's
 * question and then shares a text by a form. The second follows the guide to its end and sets up
 * the intro's sheet through the stored keys.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { afterAll, beforeAll } from "vitest";
import { field, message, send } from "../support/writing.ts";
import { openShortConversation } from "./showcase.ts";
import { walk } from "./walker.ts";

const site = createServer((_, response) =>
  response.end('<title>Night trains</title><meta name="description" content="Routes and fares">'),
);
// Port 0 lets the system pick a free one, which is known once the server listens; the walks must
// wait for that.
beforeAll(() => once(site.listen(0, "127.0.0.1"), "listening"));
afterAll(() => void site.close());

walk(
  "link cards and a share from another app",
  async (walker) => {
    const { app, page, find, part, enter, stop, leave, screen } = walker;
    await openShortConversation(walker);
    await field(page).fill("See http://rail.example/trains ");
    await part("composer-link-preview").getByText("Night trains").waitFor();
    await stop("link card in the composer", field(page));
    await send(page);
    await part("link-preview").waitFor();
    await stop("link card in a message", field(page));
    await enter(find("button", "Conversation info"));
    await enter(part("info-background"));
    await stop("background's options", find("button", "Close"));
    await leave("background's options", part("info-background"));
    await page.goto(app.server.origin);
    await enter(find("button", "Open personal space"));
    await enter(find("button", /^Storage\./));
    await enter(part("storage-cache-clear"));
    await stop("question before clearing the cache", find("button", "Cancel"));
    await leave("question before clearing the cache", part("storage-cache-clear"));

    // A page that loads just as the worker takes over stays without it; the next one has it.
    await page.evaluate(() => navigator.serviceWorker.ready.then(() => {}));
    // The form is sent from a blank page, so the share arrives as a page load of its own and not
    // as a step within the app.
    await page.goto("about:blank");
    await page.setContent(`<form action="${app.server.origin}/share" method="post" enctype="multipart/form-data">
      <input name="text" value="Shared"><button>Share</button></form>`);
    await page.getByRole("button").click();
    await part("destination-row").waitFor();
    await stop("share's destinations", part("share-summary"));
    await leave("share's destinations", screen("index"));
  },
  {
    serviceWorkers: "allow",
    network: {
      resolve: async () => ["93.184.216.34"],
      // The port is read at the time of the call. This object is built while the tests are being
      // declared, before `beforeAll` has run, when the server has no address yet.
      dial: () => ({ addresses: ["127.0.0.1"], port: (site.address() as AddressInfo).port }),
    },
  },
);

walk(
  "the guide and the intro's sheet",
  async ({ app, page, part, enter, stop, screen, rest, focusIsOn }) => {
    await page.goto(`${app.server.origin}/onboarding`);
    await part("onboarding-guide").waitFor();
    // The guide pauses between its lines.
    while (!(await message(page, "Write any idea below").isVisible())) {
      // Nothing counts the turns: should the message not come, the test's own timeout ends the
      // loop.
      await page.evaluate(() => watcher.letTimePass());
      await rest();
    }
    await stop("guide", screen("conversation/[id]"));

    await page.evaluate(() => {
      // Both keys must be set before the next load, which then opens with the sheet and not with
      // the guide.
      localStorage.removeItem("orvelline.guide");
      localStorage.setItem("orvelline.onboarding.sheet", "1");
    });
    await page.goto(app.server.origin);
    await part("intro-sheet").waitFor();
    await stop("intro's sheet", part("intro-storage"));
    await enter(part("intro-storage"));
    await focusIsOn("after intro's sheet", screen("onboarding-storage"));
  },
  { firstLaunch: true },
);
