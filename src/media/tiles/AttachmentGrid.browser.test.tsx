/*
 * Draws attachments in a browser, from photos, clips and broken files that the tests make
 * themselves. The helper imported runs a blob through the media import and turns the outcome into
 * an asset without registering it; withViewer renders a view and returns the spy that stands for
 * opening the viewer. Most checks read the natural width of the drawn image, since that tells a
 * thumbnail or poster from the payload. Images load late, so those checks poll.
 */
import type { ReactNode } from "react";
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { QuoteThumb } from "@/conversation/cell/QuoteThumb";
import { currentAlert } from "@/platform/alert";
import { measureImage } from "@/platform/files/measureMedia";
import { fileSystem, readFile } from "@/platform/files/pageFiles";
import type { Asset } from "@/repositories/client";
import { drawPhoto, recordClip } from "@/testing/mediaFiles";
import { renderThemed } from "@/testing/render";
import { assetUri, deleteAssetBytes } from "../files/assetFiles";
import { choosePicture } from "../files/pictureChoice";
import { ensureAssetThumbnail } from "../files/thumbnails";
import { isStored } from "../import/importOutcome";
import { toRegisterInput } from "../import/registerImport";
import { chosenMedia, systemMedia } from "../import/systemMedia";
import { ComposerAttachmentTray } from "../tray/ComposerAttachmentTray";
import { MediaViewerContext } from "../viewer/contexts";
import { AttachmentGrid } from "./AttachmentGrid";
import { MediaFace } from "./MediaFace";
import { uniformRadii } from "./mediaGrid";

async function imported(content: Blob, name = "a.jpg"): Promise<Asset> {
  const outcome = await systemMedia.importFile(chosenMedia(content, name), () => true);
  // Stops at a failed import and shows its outcome, where the test would otherwise fail later on a
  // missing picture.
  if (!isStored(outcome)) throw new Error(JSON.stringify(outcome));
  return { id: outcome.candidate.id, ...toRegisterInput("media", outcome.candidate) } as Asset;
}

/**
 * Has no bytes behind it. The id is the name, so calls to the viewer can be compared by name.
 */
const document = (displayName: string) =>
  ({ id: displayName, kind: "file", displayName, sizeBytes: 10 }) as Asset;
const grid = (assets: Asset[]) => <AttachmentGrid assets={assets} tileRadius={14} />;
const tiles = () => page.getByTestId("media-tile").elements() as HTMLElement[];
/**
 * Undefined for a tile without an image, and 0 until the image has loaded.
 */
const drawnWidths = () => tiles().map((tile) => tile.querySelector("img")?.naturalWidth);

async function withViewer(view: ReactNode) {
  const viewer = { open: vi.fn(), registerHost() {}, handOverPip() {} };
  await renderThemed(<MediaViewerContext value={viewer}>{view}</MediaViewerContext>);
  return viewer.open;
}

// A long side of 1600 is scaled by 0.8 to 1280, and the short one from 1200 to 960. A turned photo
// gets an upright thumbnail, and at 1599 there is none.
test.each([
  [
    { width: 1600, height: 1200 },
    { width: 1280, height: 960 },
  ],
  [
    { width: 1600, height: 1200, turned: true },
    { width: 960, height: 1280 },
  ],
  [{ width: 1599, height: 1200 }, null],
])("the thumbnail of %j is %j", async (photo, size) => {
  const asset = await imported(await drawPhoto(photo));
  // Two requests at the same time must end in the same file.
  const [uri, again] = await Promise.all([ensureAssetThumbnail(asset), ensureAssetThumbnail(asset)]);
  expect(again).toBe(uri);
  expect(uri && (await measureImage((await readFile(uri)) as Blob))).toEqual(size);
});

test("five photos and four files show four tiles, three rows and the counts, and each opens the viewer", async () => {
  const photos: Asset[] = [];
  for (const hue of [0, 40, 80, 120, 160])
    photos.push(await imported(await drawPhoto({ width: 40, height: 30, hue })));
  const assets = [...photos, ...["a.pdf", "b.pdf", "c.pdf", "d.pdf"].map(document)];
  const open = await withViewer(grid(assets));
  // 40 is the photos' own width: they are too small for a thumbnail.
  await expect.poll(drawnWidths).toEqual([40, 40, 40, 40]);
  // Only the two upper outer corners get the full 14 pixels. The lower ones stay at 8 because file
  // rows follow.
  expect(tiles().map((tile) => tile.style.borderRadius)).toEqual([
    "14px 8px 8px",
    "8px 14px 8px 8px",
    "8px",
    "8px",
  ]);
  // The fourth tile's "+2" counts the photo under it too: five photos less the three that are seen
  // uncovered.
  for (const name of ["5 photos. +2", "File: c.pdf, 1 KB", "+1 file"])
    await page.getByRole("button", { name }).click();
  // A press on a count opens the first item it stands for, and the viewer gets the whole list,
  // photos and files together.
  expect(open.mock.calls).toEqual([photos[3]?.id, "c.pdf", "d.pdf"].map((id) => [assets, id]));
});

test("a photo is drawn from its thumbnail, and from its payload when that is damaged", async () => {
  const photos: Asset[] = [];
  for (const hue of [10, 20])
    photos.push(await imported(await drawPhoto({ width: 2000, height: 1000, hue })));
  // The first thumbnail is left intact; only the second is overwritten.
  const [, damaged] = await Promise.all(photos.map(ensureAssetThumbnail));
  await fileSystem.write(damaged as string, "no picture");
  await withViewer(grid(photos));
  await expect.poll(drawnWidths).toEqual([1280, 2000]);
});

test("large photos wait for their thumbnails, in quotes too, and only what gets none is drawn itself", async () => {
  const photos: Asset[] = [];
  for (let hue = 0; hue < 8; hue++)
    photos.push(await imported(await drawPhoto({ width: 1600, height: 30, hue })));
  const quoted = await imported(await drawPhoto({ width: 1600, height: 30, hue: 8 }));
  // The pictures are chosen before anything is rendered and before the payload below is moved.
  await Promise.all(photos.map(choosePicture));
  // With its payload away, the first photo gets no thumbnail. The payload is back before
  // rendering, so that the photo can still be drawn from it.
  const payload = assetUri(photos[0] as Asset) as string;
  await fileSystem.move(payload, `${payload}-away`);
  expect(await ensureAssetThumbnail(photos[0] as Asset)).toBe(null);
  await fileSystem.move(`${payload}-away`, payload);

  const loaded: number[] = [];
  // Load events don't bubble, but the capture phase passes through the parent. The list keeps
  // every load, so a payload that was drawn only until its thumbnail came would show up as an
  // extra 1600.
  await renderThemed(
    <div onLoadCapture={({ target }) => loaded.push((target as HTMLImageElement).naturalWidth)}>
      {photos.map((asset) => (
        <MediaFace key={asset.id} asset={asset} width={36} height={36} radii={uniformRadii(8)} />
      ))}
      <QuoteThumb storageKey={quoted.storageKey} count={1} />
    </div>,
  );
  // Seven photos and the quote make the eight thumbnails; the 1600 is the first photo itself.
  await expect.poll(() => loaded.toSorted()).toEqual([...Array(8).fill(1280), 1600]);
});

test("what is gone, unreadable or too large to draw says so, and only what is gone doesn't open", async () => {
  const gone = await imported(await drawPhoto({ width: 40, height: 30, hue: 1 }));
  await deleteAssetBytes(gone);
  const unreadable = await imported(new Blob(["no picture"]), "a.heic");
  // Only the stated size is huge, one column more than 8192 by 8192; the file itself is a small
  // picture.
  const huge = { ...(await imported(await drawPhoto({ width: 41, height: 30 }))), width: 8193, height: 8192 };
  await withViewer(grid([gone, unreadable, huge]));
  await expect.poll(() => page.getByText("Attachment unavailable").elements()).toHaveLength(3);
  // The role "img" marks the tile that opens nothing. Of three tiles the first is the tall one,
  // even when it has no picture to show.
  expect(tiles().map((tile) => [tile.role, tile.offsetHeight > 140, tile.querySelector("img")])).toEqual([
    ["img", true, null],
    ["button", false, null],
    ["button", false, null],
  ]);
});

test("a paused GIF shows its first frame", async () => {
  const onePixel = "474946383961 0100 0100 800000 ff0000 000000 2c 00000000 0100 0100 00 02 024401 00 3b";
  // Each pair of hex digits becomes one byte, and the spaces match nothing. A group with an odd
  // number of digits would lose its last one.
  const bytes = Uint8Array.from(onePixel.match(/\w\w/g) ?? [], (pair) => Number.parseInt(pair, 16));
  await withViewer(
    <AttachmentGrid assets={[await imported(new Blob([bytes]), "a.gif")]} tileRadius={14} pauseGif />,
  );
  // Reads the single pixel of the canvas, and gives undefined as long as there is no canvas.
  const still = () =>
    tiles()[0]?.querySelector("canvas")?.getContext("2d")?.getImageData(0, 0, 1, 1).data.join();
  await expect.poll(still).toBe("255,0,0,255");
  expect(tiles()[0]?.querySelector("img")).not.toBeVisible();
});

test("a recording is measured, and shows its poster and its length", async () => {
  const video = await imported(await recordClip(), "a.webm");
  expect(video).toMatchObject({ kind: "video", width: 640, height: 360, durationMs: expect.any(Number) });
  await withViewer(grid([video]));
  // The clip is 640 wide, so an image of 480 can only be the poster.
  await expect.poll(drawnWidths).toEqual([480]);
  await expect.element(page.getByText(/^\d+:\d\d$/)).toBeVisible();
});

test("in the tray a tile previews and tells its caption, but can't be removed during a send", async () => {
  const assets = [{ ...document("a.pdf"), caption: "The plan" }];
  const onRemove = vi.fn();
  const open = await withViewer(<ComposerAttachmentTray assets={assets} disabled onRemove={onRemove} />);
  await page.getByRole("button", { name: "File: a.pdf, 1 KB" }).click();
  // The forced click skips Playwright's wait for an enabled button, which would run into the
  // timeout here.
  await page.getByRole("button", { name: "Remove attachment: File: a.pdf" }).click({ force: true });
  await page.getByRole("button", { name: "Caption" }).click();
  // One call in all: neither the remove button nor the caption opened the viewer.
  expect(open.mock.calls).toEqual([[assets, "a.pdf", { compose: true, fixed: true }]]);
  expect(onRemove).not.toHaveBeenCalled();
  expect(currentAlert.getSnapshot()?.message).toBe("The plan");
});
