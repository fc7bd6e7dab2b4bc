/*
 * Runs the app behind proxies that answer some requests themselves: one shows a login page to
 * whoever lacks the current session, the other refuses the API with a 401. A proxy's callback
 * returns true when it has answered and false to let the request through. Both tests give
 * startWriting an app whose open leads to the proxy. The first test steers its proxy through a
 * shared state object, ending the session at a chosen file and reading which addresses were
 * refused.
 */
import { appendFileSync } from "node:fs";
import { join } from "node:path";
import { expect, it } from "vitest";
import { startApp, startWriting } from "../support/app.ts";
import { expectConversation } from "../support/expectations.ts";
import { serveBehindProxy } from "../support/proxy.ts";
import { button, row } from "../support/screens.ts";
import {
  changeRelease,
  comeIntoView,
  copyRelease,
  whenKeptOffline,
  whenUpdateIsOffered,
} from "../support/versions.ts";
import { type, write } from "../support/writing.ts";

/** Whoever hasn't logged in gets the login page, whatever they ask for. */
async function serveBehindLogin(folder: string) {
  const refused: string[] = [];
  // The callback reads this object at each request, so the test can change endsSession while the
  // server runs.
  const state = { origin: "", refused, endsSession: "" };
  let session = 1;
  state.origin = await serveBehindProxy(({ url = "", method, headers }, response) => {
    // Counting up comes before the cookie is compared, so the request that ends the session is
    // itself refused: with the cookie session=1, it raises the number to 2 and gets the login
    // page.
    if (url === state.endsSession) session += 1;
    if (url === "/login" && method === "POST") {
      response.writeHead(303, { Location: "/", "Set-Cookie": `session=${session}; HttpOnly` }).end();
    } else if (headers.cookie === `session=${session}`) {
      return false;
    } else {
      refused.push(url);
      // The login page comes with status 200, so a failed fetch of a script looks like a success
      // until one examines what came.
      response.writeHead(200, { "Content-Type": "text/html" });
      response.end('<form action="/login" method="post"><button>Log in</button></form>');
    }
    return true;
  }, folder);
  return state;
}

it("behind a login it can be installed, and once that has run out the notes stay and an update waits for the next", async () => {
  const folder = copyRelease();
  const [app, server] = await Promise.all([startApp({ folder }), serveBehindLogin(folder)]);
  // As some proxies do it to every page.
  appendFileSync(join(folder, "index.html"), "<script></script>");
  const open = async () => {
    const page = await app.open(server.origin);
    await button(page, "Log in").click();
    return page;
  };
  const { page, path } = await startWriting(Promise.resolve({ ...app, open }));
  const browser = await app.device.context.newCDPSession(page);
  expect(await browser.send("Page.getInstallabilityErrors")).toEqual({ installabilityErrors: [] });
  await write(page, "Kept");
  await whenKeptOffline(page);

  // The session ends once at the page and once at a script, so an update breaks off at different
  // files.
  for (const file of ["index.html", "theme.js"]) {
    changeRelease(folder, file, "\n");
    server.endsSession = `/${file}`;
    await expect
      .poll(async () => {
        await comeIntoView(page);
        return server.refused;
      })
      .toContain(`/${file}`);
    // While this names a file, each request for it would end the session again, including the one
    // that the next login opens.
    server.endsSession = "";
    await page.goto("about:blank");
    await page.goto(server.origin + path);
    await expectConversation(page, ["Kept"]);

    await page.goto(`${server.origin}/login`);
    await button(page, "Log in").click();
    await whenUpdateIsOffered(page);
  }

  // A login may also return to an address where the server answers, with a page that is newer than the kept one.
  appendFileSync(join(folder, "index.html"), '<i id="newer"></i>');
  await page.goto(`${server.origin}/?code=1`);
  await row(page, "Kept").waitFor();
  // The mark exists in the server's page alone, so a count of 0 shows that the kept page was used;
  // after the caches are deleted, the same address must give 1.
  expect(await page.locator("#newer").count()).toBe(0);

  // With the kept page lost, the server may go on leading to that address.
  await page.evaluate(async () => Promise.all((await caches.keys()).map((name) => caches.delete(name))));
  await page.goto(`${server.origin}/?code=1`);
  await row(page, "Kept").waitFor();
  expect(await page.locator("#newer").count()).toBe(1);
});

it("a link has no browser ask for a proxy's password while one types", async () => {
  const [app, origin] = await Promise.all([
    startApp(),
    serveBehindProxy(({ url }, response) => {
      if (!url?.startsWith("/api/")) return false;
      response.writeHead(401, { "WWW-Authenticate": "Basic" }).end();
      return true;
    }),
  ]);
  const { page } = await startWriting(Promise.resolve({ ...app, open: () => app.open(origin) }));
  await whenKeptOffline(page);
  // While the browser asks, the request has no answer.
  await Promise.all([page.waitForResponse("**/api/page"), type(page, "See https://site.example/ and")]);
});
