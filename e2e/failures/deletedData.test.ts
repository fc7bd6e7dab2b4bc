/*
 * Clears the origin's storage beneath a running app and follows the person from there. In one case
 * the tab still shows its message and draft, shares them and begins a notebook that outlives a
 * reload; in the other a second tab takes over and starts afresh. The deletion goes through a
 * DevTools session, so the app isn't told by the test.
 */
import { expect, it } from "vitest";
import { startApp, startSite, startWriting } from "../support/app.ts";
import { expectConversation } from "../support/expectations.ts";
import {
  button,
  chooseForRow,
  exportAs,
  goHome,
  heading,
  row,
  writeConversation,
} from "../support/screens.ts";
import { type, write } from "../support/writing.ts";

it.each([
  { why: "on request", start: startSite, storageTypes: "all" },
  {
    why: "for want of room",
    start: startApp,
    storageTypes: "file_systems,indexeddb,cache_storage,service_workers",
  },
])("shares what is left of a notebook that was deleted $why, and begins one that lasts", async (deletion) => {
  const { page, device, server } = await startWriting(deletion.start());
  await write(page, "Before");
  // Nothing else tells of a deletion that leaves the local storage.
  if (deletion.start === startApp) await page.waitForFunction(() => navigator.serviceWorker.controller);
  const session = await device.context.newCDPSession(page);
  // After a new start the database's log grows again, also once it is deleted.
  await page.reload();
  // Typed but not sent, so that a message and a draft both have to outlive the deletion.
  await type(page, "Half a sen");
  const { storageTypes } = deletion;
  // "all" takes localStorage along, while the other list leaves it in place.
  await session.send("Storage.clearDataForOrigin", { origin: server.origin, storageTypes });

  await heading(page, "Your notebook was deleted").waitFor();
  await button(page, "OK").click();
  await expectConversation(page, ["Before"], "Half a sen");
  // The field still holds "Half a sen", so this sends "Half a sentence", by which the row is found
  // below.
  await write(page, "tence");
  await goHome(page);
  await chooseForRow(page, "Half a sentence", "Share");
  // `[\s\S]*` also crosses line breaks: both messages must be in the export, in this order.
  expect((await exportAs(page, "Markdown")).content).toMatch(/Before[\s\S]*Half a sentence/);

  await button(page, "Start again").click();
  await heading(page, "Start with an idea.").waitFor();
  await writeConversation(page, "Anew", "First note");
  // Shows that the new notebook was stored and not merely drawn.
  await page.reload();
  await row(page, "Anew").waitFor();
});

it("lets another tab begin a notebook after a deletion beneath the first one", async () => {
  const { page, device, server, open } = await startWriting();
  await write(page, "Before");
  const session = await device.context.newCDPSession(page);
  await session.send("Storage.clearDataForOrigin", { origin: server.origin, storageTypes: "file_systems" });
  // The first tab is still open, so the second has to take over before it can begin anew.
  const other = await open();
  await button(other, "Use here").click();
  await heading(other, "Start with an idea.").waitFor();
});
