/*
 * Walks through what needs the device: the camera, a file chooser and folders on the disk. The
 * first walk scans a page from a fake camera and brings a photo into the avatar's frame. The
 * second connects a folder of photos, saves a copy of the notebook to another folder, looks at the
 * photos from the composer and stops at the question before a restore. A folder is announced
 * before the press that asks for it.
 */
import { rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import { onTestFinished } from "vitest";
import { photoFile, sendAttachment } from "../../tools/sendAttachment.ts";
import { FOLDERS_ALLOWED, makeDirectory, willPick } from "../support/folders.ts";
import { field } from "../support/writing.ts";
import { openShortConversation } from "./showcase.ts";
import { walk } from "./walker.ts";

async function willPickNewFolder(page: Page): Promise<string> {
  const directory = makeDirectory();
  // Registered before the folder is put to use, so it is removed even if the walk fails halfway;
  // `force` lets a folder that is already gone pass.
  onTestFinished(() => rmSync(directory, { recursive: true, force: true, maxRetries: 5 }));
  await willPick(page, directory);
  return directory;
}

walk(
  "the camera, scanning and the avatar's photo",
  async (walker) => {
    const { page, find, part, enter, press, stop, leave } = walker;
    const tools = part("composer-tools-trigger");
    await openShortConversation(walker);
    await enter(tools);
    await stop("tools by keyboard", part("composer-tools-menu").getByRole("button").first());
    await enter(part("composer-tools-tool-camera"));
    await part("camera-preview").waitFor();
    await stop("camera", find("button", "Back"));
    await enter(part("camera-options"));
    await stop("camera's options", part("camera-options"));
    await enter(part("camera-scan"));
    await enter(part("scan-shutter"));
    await part("scan-page-0").waitFor();
    await stop("scanned page", part("scan-shutter"));
    await enter(part("scan-import"));
    await part("tray-tile").waitFor();
    await stop("scan in the tray", tools);

    await press("button", "Conversation options");
    await press("menuitem", "Customize");
    const { name, content } = await photoFile(page, 0);
    // The wait starts together with the press, not after it, because the chooser's event could
    // otherwise come before anything listens.
    const [chooser] = await Promise.all([page.waitForEvent("filechooser"), enter(part("customize-cover"))]);
    await chooser.setFiles({ name, mimeType: "image/jpeg", buffer: Buffer.from(content) });
    await part("customize-crop").waitFor();
    await stop("avatar's frame", part("customize-cover"));
    await leave("avatar's frame", find("button", "Conversation options"));
  },
  { permissions: ["camera"], args: ["--use-fake-device-for-media-stream"] },
);

walk(
  "the folder of photos, and storage",
  async (walker) => {
    const { app, page, find, part, enter, press, stop, leave } = walker;
    const photo = await photoFile(page, 0);
    // The photo is in the folder before the folder is connected, so the gallery further down has a
    // first asset to show.
    writeFileSync(join(await willPickNewFolder(page), photo.name), photo.content);
    await openShortConversation(walker);
    await sendAttachment(page, photo);
    await press("button", "Back");

    await press("button", "Open personal space");
    await press("button", /^Storage\./);
    for (const more of ["usage-more", "heaviest-more", "local-info"]) await enter(part(`storage-${more}`));
    await stop("storage in detail", part("storage-local-info"));
    await page.keyboard.press("Escape");
    await press("button", /^Integrations\./);
    await enter(part("integration-photos-switch"));
    await part("integration-photos-folder").waitFor();
    await stop("connected photos", part("integration-photos-switch"));
    await page.keyboard.press("Escape");
    await press("button", /^Storage\./);
    // A second folder keeps the copy apart from the photos. Its path is held on to, since the
    // restore at the end picks the same folder again.
    const copy = await willPickNewFolder(page);
    await enter(part("storage-create"));
    // The status is the sign that the copy has been saved; the restore at the end depends on it.
    await part("storage-status")
      .getByText(/^Last saved/)
      .waitFor();
    await stop("connected folder", part("storage-choose"));

    await page.reload();
    await openShortConversation(walker);
    await field(page).click();
    await part("composer-tools-trigger").click();
    await press("button", "Photos");
    await enter(part("gallery-asset-0"));
    await stop("gallery of photos", part("gallery-asset-0"));
    // Shift+F10 is the keyboard's way to a context menu.
    await page.keyboard.press("Shift+F10");
    await part("gallery-peek").waitFor();
    await stop("peek at a photo", part("gallery-asset-0"));

    // Another site has a notebook of its own, which is blank.
    await page.goto(`http://blank.localhost:${app.server.port}`);
    // Another host name is another origin with storage of its own, so skipping the intro here
    // leaves the first site's notebook as it was.
    await enter(part("intro-skip"));
    await field(page).waitFor();
    await page.goBack();
    await enter(find("button", "Open personal space"));
    await enter(find("button", /^Storage\./));
    await willPick(page, copy);
    await enter(part("storage-restore"));
    // In large text its words scroll, and come first.
    await stop("question before a restore", find("alertdialog").locator(":focus"));
    await leave("question before a restore", part("storage-restore"));
  },
  FOLDERS_ALLOWED,
);
