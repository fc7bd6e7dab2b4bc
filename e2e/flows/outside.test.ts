/*
 * Brings content in from outside the app: a link's preview fetched by the server, and text and
 * files posted as a share. A small local site stands in for the web and records what it is asked
 * for. Shares are posted from a blank page, so each one starts the app anew, and what was taken in
 * has to come from storage. The second test piles up several shares while an edit is open, to see
 * that each stays until it is dealt with.
 */
import { once } from "node:events";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import type { Page } from "playwright-core";
import { expect, it, onTestFinished } from "vitest";
import { attachFile, photoFile } from "../../tools/sendAttachment.ts";
import { startApp, startWriting } from "../support/app.ts";
import { button, goHome, reloadAtRest, row } from "../support/screens.ts";
import { whenKeptOffline } from "../support/versions.ts";
import { chooseAction, field, message, send, type, write } from "../support/writing.ts";

interface SharedFile {
  name: string;
  mimeType: string;
  buffer: Buffer;
}

/** As the system does it: a form from elsewhere, and a new start of the app. */
async function share(page: Page, origin: string, text: string, files: SharedFile[] = []): Promise<void> {
  // Leaves the app first, so that the form is posted from a document that isn't its own.
  await page.goto("about:blank");
  // The text goes into the attribute as it is and so must hold no quotation marks.
  await page.setContent(`<form action="${origin}/share" method="post" enctype="multipart/form-data">
    <input name="text" value="${text}"><input name="files" type="file" multiple><button>Share</button></form>`);
  await page.locator("[type=file]").setInputFiles(files);
  await page.getByRole("button").last().click();
}

it("previews a link through the server, and takes a posted share into a stored draft and tray", async () => {
  const asked: string[] = [];
  // The handler uses photo, which is declared further down. That works because the first request
  // comes when the link is typed, long after photo has its value.
  const site = createServer(({ url = "" }, response) => {
    asked.push(url);
    if (url === "/night.jpg") response.writeHead(200, { "Content-Type": "image/jpeg" }).end(photo.content);
    else response.end('<title>Night trains</title><meta property="og:image" content="night.jpg">');
  }).listen(0, "127.0.0.1");
  onTestFinished(() => void site.close());
  // The port is chosen by the system because of the 0, and address() knows it only once the server
  // listens.
  await once(site, "listening");
  // Names get one fixed answer and connections are led to the local site, so rail.example needs no
  // real host.
  const network = {
    resolve: async () => ["93.184.216.34"],
    dial: () => ({ addresses: ["127.0.0.1"], port: (site.address() as AddressInfo).port }),
  };
  const { page, server } = await startWriting(startApp({ network }));
  const photo = await photoFile(page, 0);
  const pictures = await Promise.all([60, 120, 180].map((hue) => photoFile(page, hue)));

  await whenKeptOffline(page);
  // At once: after a pause in the typing, half of the address would be asked for too.
  await page.keyboard.insertText("See http://rail.example/trains ");
  await page.getByTestId("composer-link-preview").getByText("Night trains").waitFor();
  await send(page);
  await message(page, "See").getByTestId("link-preview-image").locator("img").waitFor();
  // The exact list shows that page and picture were each fetched once, and that "night.jpg" was
  // resolved against "/trains" to "/night.jpg".
  expect(asked).toEqual(["/trains", "/night.jpg"]);

  await attachFile(page, photo);
  await type(page, "Note");
  // Names such as "0%.jpg" hold a percent sign that starts no valid escape, on which
  // decodeURIComponent would throw. The song is the one of the four files that is turned down
  // below.
  await share(page, server.origin, "Shared", [
    ...pictures.map(({ content }, index) => ({
      name: `${index}%.jpg`,
      mimeType: "image/jpeg",
      buffer: Buffer.from(content),
    })),
    { name: "Song.mp3", mimeType: "audio/mpeg", buffer: Buffer.from("la") },
  ]);

  await page.getByTestId("share-summary").getByText("3 photos and videos").waitFor();
  await page.getByTestId("destination-row").first().click();
  await page.getByRole("alertdialog").getByText("1 could not be added.").waitFor();
  await page.reload();
  // Index 3 is the fourth tile: the photo attached before the share and the three that came with
  // it. After the reload they can come from storage alone.
  await page.getByTestId("tray-tile").nth(3).waitFor();
  // The shared text is added on a line of its own and leaves the draft "Note" as it was.
  await expect.poll(() => field(page).innerText()).toMatch(/^Note\nShared\s*$/);
  expect(await page.getByTestId("share-target-sheet").count()).toBe(0);
});

it("a share that is refused, or waits for the end of an edit, hides none that comes after it", async () => {
  const { page, server } = await startWriting(startApp());
  await whenKeptOffline(page);
  await write(page, "Sent");
  // The edit stays open nearly to the end and is the reason why "Sent" takes no share until then.
  await chooseAction(page, "Sent", "Write", "Edit");
  await type(page, " and edited");
  const summary = page.getByTestId("share-summary");
  const refusal = page.getByTestId("share-target-sheet").getByRole("alert");

  await share(page, server.origin, "", [
    { name: "Ada.vcf", mimeType: "text/vcard", buffer: Buffer.from("BEGIN:VCARD") },
  ]);
  await page.getByTestId("share-new-conversation").click();
  await refusal.getByText("Couldn’t add what you shared.").waitFor();

  await share(page, server.origin, "For later");
  await summary.getByText("For later").waitFor();
  // A second share while "For later" still waits. The newer one is shown first, and the refusal
  // must not use it up: after Escape its summary is there again.
  await share(page, server.origin, "For now");
  await page.getByTestId("destination-row").getByText("Sent").click();
  await refusal.getByText("Finish or cancel the edit").waitFor();
  await page.keyboard.press("Escape");
  await summary.getByText("For now").waitFor();
  await page.getByTestId("share-new-conversation").click();
  await field(page).getByText("For now").waitFor();
  // With "For now" placed, the next start brings up the older one.
  await reloadAtRest(page);
  await summary.getByText("For later").waitFor();
  await page.getByTestId("destination-row").getByText("Sent").click();
  await refusal.waitFor();
  await page.keyboard.press("Escape");
  await goHome(page);
  await row(page, "Sent").click();
  // Sending ends the edit. Back then shows "For later" once more, though it was refused and put
  // aside before.
  await send(page);
  await button(page, "Back").click();
  await summary.getByText("For later").waitFor();
});
