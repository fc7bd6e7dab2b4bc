/*
 * Plays through the life of a video in the open viewer: its cut is undone, it floats, and its
 * message is deleted. The changes go straight to the database, so the viewer has to follow them by
 * itself.
 */
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { isStored } from "@/media/import/importOutcome";
import { registerCandidate } from "@/media/import/registerImport";
import { chosenMedia, systemMedia } from "@/media/import/systemMedia";
import { makeClip } from "@/testing/clips";
import { openScene } from "@/testing/conversationScreen";

const video = page.getByTestId("viewer-page").getByTestId("video-view");
/**
 * The duration is NaN until the metadata is there, which is why it is polled; rounding absorbs a
 * clip's small deviation from whole seconds.
 */
const seconds = () => Math.round((video.element() as HTMLVideoElement).duration);

test("an undone cut shows the whole video at once, and its floating window closes with the message", async () => {
  const { db, send, show } = await openScene();
  async function store(length: number) {
    const outcome = await systemMedia.importFile(chosenMedia(await makeClip(length), "a.mp4"), () => true);
    if (!isStored(outcome)) throw new Error(JSON.stringify(outcome));
    return (await registerCandidate(db.assets, "media", outcome.candidate)).id;
  }
  // Three seconds against one: the duration alone tells which file is playing.
  const [originalId, editedId] = [await store(3), await store(1)];
  const messageId = await send("", { assetIds: [originalId] });
  // Another message has the whole one too.
  await send("", { assetIds: [originalId] });
  // The result is spread into the undo below, which needs it to restore the earlier state.
  const before = await db.replaceMessageAsset({ messageId, assetId: originalId, replacementId: editedId });

  await show();
  await page.getByTestId("media-tile").first().click();
  await expect.element(page.getByTestId("media-viewer-count")).toHaveTextContent("2 / 2");
  await expect.poll(seconds).toBe(1);
  await db.undoReplaceMessageAsset({ messageId, editedId, originalId, ...before });
  await expect.poll(seconds).toBe(3);

  await page.getByTestId("viewer-pip").click();
  const floating = page.getByTestId("pip-host");
  await expect.element(floating).toBeInTheDocument();
  await expect.element(page.getByTestId("media-viewer")).not.toBeInTheDocument();
  // With its message gone the floating window must close without bringing the viewer back.
  await db.deleteMessage({ messageId });
  await expect.element(floating).not.toBeInTheDocument();
  expect(page.getByTestId("media-viewer").query()).toBeNull();
});
