/*
 * Drives the viewer on a real conversation screen and checks that its operations reach the right
 * message. Scenes are built through the database, then opened with `show`; many tests change the
 * data again beneath the open viewer. Later tests leave a half-written caption in the session
 * before the screen is shown, and check when its field opens, waits or gives up. Stored records
 * are read back where the picture on the screen wouldn't prove the result.
 */
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { typedCaption } from "@/drafts/sideText";
import { isStored } from "@/media/import/importOutcome";
import { registerCandidate } from "@/media/import/registerImport";
import { chosenMedia, systemMedia } from "@/media/import/systemMedia";
import { attachmentTray } from "@/media/tray/attachmentTray";
import { viewerSurfaces } from "@/media/viewer/MediaViewerProvider";
import { makeClip } from "@/testing/clips";
import { field, menuItem, openScene } from "@/testing/conversationScreen";
import { drawPhoto } from "@/testing/mediaFiles";
import { testAsset } from "@/testing/viewer";

/**
 * Extends the common scene with helpers that import real files, so the viewer has something to
 * draw and play.
 */
async function openPhotoScene() {
  const scene = await openScene();
  const { db, id: conversationId, send } = scene;
  async function register(content: Blob, name: string) {
    const outcome = await systemMedia.importFile(chosenMedia(content, name), () => true);
    // A failed import ends the test here with its outcome in the message, not later at a tile that
    // never appears.
    if (!isStored(outcome)) throw new Error(JSON.stringify(outcome));
    return registerCandidate(db.assets, "media", outcome.candidate);
  }
  async function sendFile(text: string, content: Blob, name: string, caption = "") {
    const { id } = await register(content, name);
    // Captions are keyed by the asset's id, since they belong to a photo within its message and
    // not to the message's text.
    return send(text, { assetIds: [id], assetCaptions: { [id]: caption } });
  }
  return {
    ...scene,
    register,
    sendFile,
    sendPhoto: async (text: string, hue: number, caption = "") =>
      sendFile(text, await drawPhoto({ width: 40, height: 30, hue }), "a.jpg", caption),
    combine: async (text: string, ...sourceMessageIds: string[]) =>
      (await db.mergeMessages({ conversationId, sourceMessageIds, text })).message.id,
  };
}

// The number is the index of the tile to press: 1 is the combined message's photo, 0 the lonely
// one.
test.each([
  ["pressed in a combined message", 1],
  ["reached from another message's", 0],
])("a photo %s is deleted with its own message, and its star is the combined one's", async (_, tile) => {
  const { db, id: conversationId, send, show, sendPhoto, combine } = await openPhotoScene();
  const [beach, lonely] = [await sendPhoto("Beach", 0), await sendPhoto("Lonely", 90)];
  // The photo ends up two levels deep: `outer` holds `inner`, which holds `beach`.
  const inner = await combine("Beach, milk", beach, await send("Milk"));
  const outer = await combine("Beach, milk, map", inner, await send("Map"));

  await show();
  await page.getByTestId("media-tile").nth(tile).click();
  await expect.element(page.getByTestId("media-viewer-count")).toBeVisible();
  // From the lonely photo the arrow key leads to the combined one, so both rows go on with the
  // same picture.
  if (tile === 0) await userEvent.keyboard("{ArrowRight}");
  // The photo has no caption of its own, so the words are those of the outermost message, the one
  // that stands in the conversation.
  await expect.element(page.getByTestId("viewer-caption")).toHaveTextContent("Beach, milk, map");
  await page.getByTestId("viewer-favorite").click();
  await expect.element(page.getByTestId("viewer-favorite")).toHaveAttribute("aria-pressed", "true");
  await page.getByTestId("viewer-delete").click();
  await page.getByTestId("confirm-card-confirm").click();

  await expect.element(page.getByTestId("merged-assets")).not.toBeInTheDocument();
  // Deleting reaches through both combinations to the message that the photo was sent with.
  expect((await db.messages.getMessage(beach))?.deletedAt).not.toBeNull();
  const left = await db.messages.getLatestMessages(conversationId, 5);
  // The combined message outlives its photo. Its sources aren't listed, because it stands in their
  // place.
  expect(left.map(({ id }) => id)).toEqual([lonely, outer]);
  expect((await db.marks.getConversationMarks(conversationId)).favorites).toMatchObject([
    { messageId: outer },
  ]);
});

test("a photo's caption in a combined message is changed, and the change undone, under the open viewer", async () => {
  const { db, send, show, sendPhoto, combine } = await openPhotoScene();
  const beach = await sendPhoto("Beach", 0, "Sand");
  await combine("Beach, milk", beach, await send("Milk"));
  await show();
  await page.getByTestId("media-tile").click();
  const words = page.getByTestId("viewer-caption");
  // The photo's own caption comes first, then the text of the combined message.
  await expect.element(words).toHaveTextContent("Sand Beach, milk");
  await expect.element(page.getByTestId("viewer-reply")).toBeVisible();
  await page.getByTestId("viewer-more").click();
  await page.getByRole("menuitem", { name: "Edit caption" }).click();
  // The field opens with its cursor at the end, so one letter turns "Sand" into "Sandy".
  await userEvent.keyboard("y");
  await page.getByTestId("viewer-caption-field-submit").click();
  await expect.element(words).toHaveTextContent("Sandy Beach, milk");
  await page.getByRole("button", { name: "Undo" }).click();
  await expect.element(words).toHaveTextContent("Sand Beach, milk");
  // A changed caption isn't an edit of the message's text, and leaves no edit mark on it.
  expect((await db.messages.getMessage(beach))?.editedAt).toBeNull();
});

test("an undone combination leaves the open viewer, and a caption replaces no words that nobody has seen", async () => {
  const { db, send, show, sendPhoto, combine } = await openPhotoScene();
  const beach = await sendPhoto("Beach", 0);
  // The merge's id is read at the time of the undo, from the combined message itself.
  const undo = async (combined: string) =>
    db.undoMerge({ mergeId: (await db.messages.getMessage(combined))?.merge?.mergeId ?? "" });
  const first = await combine("Beach, milk", beach, await send("Milk"));
  await db.marks.setMessageMark(first, "favorite", true);
  await show();
  await page.getByTestId("media-tile").click();
  const [words, star] = [page.getByTestId("viewer-caption"), page.getByTestId("viewer-favorite")];
  await expect.element(star).toHaveAttribute("aria-pressed", "true");
  await undo(first);
  // The pattern is anchored because a plain "Beach" would also match the earlier "Beach, milk".
  await expect.element(words).toHaveTextContent(/^Beach$/);
  // The star was set on the combined message; the photo's own message never had one.
  await expect.element(star).toHaveAttribute("aria-pressed", "false");

  const second = await combine("Beach, map", beach, await send("Map"));
  await expect.element(words).toHaveTextContent("Beach, map");
  await page.getByTestId("viewer-more").click();
  await menuItem("Edit caption").click();
  await userEvent.keyboard("!");
  // The field now holds "Beach, map!", written over words that no longer belong to the photo's
  // message.
  await undo(second);
  const done = page.getByTestId("viewer-caption-field-submit");
  await done.click();
  await page.getByTestId("alert").getByRole("button").click();
  // The first attempt saves nothing. It puts the message's present text above what was typed, so
  // the writer sees both before deciding.
  await expect.element(page.getByTestId("viewer-caption-field-input")).toHaveValue("Beach\nBeach, map!");
  expect((await db.messages.getMessage(beach))?.text).toBe("Beach");
  // The second attempt saves, as the present text has now been seen. The line break counts as a
  // space when the text is compared.
  await done.click();
  await expect.element(words).toHaveTextContent("Beach Beach, map!");
});

test("a caption is saved although its photo's edit was undone while the field was open", async () => {
  const { db, show, sendPhoto } = await openPhotoScene();
  const photoOf = async (id: string) => (await db.messages.getMessage(id))?.assets?.[0];
  const messageId = await sendPhoto("Beach", 0, "Sand");
  const originalId = (await photoOf(messageId))?.id ?? "";
  // A second message supplies the photo that plays the edited copy.
  const editedId = (await photoOf(await sendPhoto("Copy", 90)))?.id ?? "";
  const before = await db.replaceMessageAsset({ messageId, assetId: originalId, replacementId: editedId });
  await show();
  await page.getByTestId("media-tile").first().click();
  await expect.element(page.getByTestId("viewer-reply")).toBeVisible();
  await page.getByTestId("viewer-more").click();
  await menuItem("Edit caption").click();
  await userEvent.keyboard("y");
  // The field was opened on the copy, which leaves the message before the caption is submitted.
  await db.undoReplaceMessageAsset({ messageId, editedId, originalId, ...before });
  await page.getByTestId("viewer-caption-field-submit").click();
  // The words must land on the photo that has the place now: the original, with "Sand" grown to
  // "Sandy".
  await expect.poll(() => photoOf(messageId)).toMatchObject({ id: originalId, caption: "Sandy" });
});

async function floatVideo(): Promise<HTMLVideoElement> {
  await page.getByTestId("viewer-pip").click();
  // The browser opens the floating window asynchronously, so the element is there only after a
  // while.
  await expect.poll(() => document.pictureInPictureElement).not.toBeNull();
  return document.pictureInPictureElement as HTMLVideoElement;
}

async function bringBack(video: HTMLVideoElement): Promise<void> {
  // The clips last one second; without the loop one could end before it is brought back.
  video.loop = true;
  await video.play();
  await document.exitPictureInPicture();
}

test("a video that floated out of the tray and is back gets the message that it is sent with", async () => {
  const { id: conversationId, send, show, register } = await openPhotoScene();
  const video = await register(await makeClip(1), "a.mp4");
  // The video lies in the tray and belongs to no message yet, so the viewer opens it without one.
  attachmentTray.add(conversationId, [video]);
  await show();
  await page.getByRole("button", { name: "Video", exact: true }).click();
  await bringBack(await floatVideo());
  await expect.element(page.getByTestId("viewer-share")).toBeVisible();
  // The message carries the same asset id, which lets the open viewer find it.
  await send("Waves", { assetIds: [video.id] });
  await expect.element(page.getByTestId("viewer-caption")).toHaveTextContent("Waves");
  await page.getByTestId("viewer-more").click();
  // Editing a caption needs a message, so this entry shows that the viewer has taken it over.
  await expect.element(menuItem("Edit caption")).toBeVisible();
});

test("a reply leaves the document beside its photo, which was reached from there", async () => {
  const { db, id: conversationId, send, show, register, sendPhoto } = await openPhotoScene();
  const photo = await register(await drawPhoto({ width: 40, height: 30, hue: 0 }), "a.jpg");
  const { id: documentId } = await db.assets.registerAsset(testAsset("map", "file"));
  await send("", { assetIds: [photo.id, documentId] });
  // This photo isn't counted below: the document and the photo sent with it make up the two.
  await sendPhoto("Lonely", 90);
  await show();
  await page.getByTestId("file-row").click();
  const count = page.getByTestId("media-viewer-count");
  await expect.element(count).toHaveTextContent("2 / 2");
  await userEvent.keyboard("{ArrowLeft}");
  await expect.element(count).toHaveTextContent("1 / 2");
  // A new message makes the conversation change while the viewer stands on the photo. The viewer
  // must not trade its present pages for others.
  await send("Later");
  // Whatever the viewer has asked for by now is answered before.
  await db.assets.listConversationAssets(conversationId);
  await expect.element(count).toHaveTextContent("1 / 2");
});

test("a floating video that comes back over a half-done edit changes no message", async () => {
  const { session, show, sendFile } = await openPhotoScene();
  const id = await sendFile("Waves", await makeClip(1), "a.mp4");
  await show();
  await page.getByTestId("media-tile").click();
  await expect.element(page.getByTestId("viewer-delete")).toBeVisible();
  const video = await floatVideo();
  // The edit begins while the video floats, so the viewer returns over a text that is half
  // written.
  session.beginEdit({ id, text: "Waves" });
  await expect.element(page.getByTestId("edit-message-bubble")).toBeVisible();
  await bringBack(video);

  // Waiting for a control that stays comes first: the checks after it look once, and would pass
  // too early on a viewer that isn't drawn yet.
  await expect.element(page.getByTestId("viewer-favorite")).toBeVisible();
  for (const control of ["reply", "delete", "edit"])
    expect(page.getByTestId(`viewer-${control}`).query()).toBeNull();
  await page.getByTestId("viewer-more").click();
  // The pin shows that the menu is open, so the missing caption entry is really missing.
  await expect.element(menuItem("Pin")).toBeVisible();
  expect(menuItem("Edit caption").query()).toBeNull();
});

// The second value is the caption that the photo had when the writing began, the third the one it
// must end up with. The photo itself is stored with "Sand" in both rows.
test.each([
  ["in its field again", "Sand", "Sand and sea"],
  ["given up where the photo has another one by now", "Snad", "Sand"],
])("a caption that was being written is %s", async (_, storedBefore, caption) => {
  const { db, session, show, sendPhoto } = await openPhotoScene();
  const id = await sendPhoto("Beach", 0, "Sand");
  const [photo] = (await db.messages.getMessage(id))?.assets ?? [];
  // With "Sand" the remembered caption matches the stored one and the field opens. With "Snad" it
  // differs, so the text is dropped and the stored caption stays.
  const begun = photo && typedCaption(id, { ...photo, caption: storedBefore }, "Sand and sea");
  session.keepSideText(begun ?? null);
  await show();
  if (caption !== "Sand") await page.getByTestId("viewer-caption-field-submit").click();
  // Both ways end with nothing kept: the text was either saved or given up.
  await expect.poll(session.sideText).toBeNull();
  expect((await db.messages.getMessage(id))?.assets).toMatchObject([{ caption }]);
});

// The rows vary the way into the field, and include a photo with neither text nor caption.
test.each([
  ["viewer-more", "viewer-caption-field-input", "Beach", "Sand"],
  ["viewer-more", "viewer-caption-field-input", "", ""],
  ["viewer-edit", "media-editor-caption", "Beach", "Sand"],
])("a caption waits while somebody writes elsewhere, and goes on from %s too", async (...row) => {
  const [button, input, text, caption] = row;
  const { db, session, show, sendPhoto } = await openPhotoScene();
  const id = await sendPhoto(text, 0, caption);
  const [photo] = (await db.messages.getMessage(id))?.assets ?? [];
  session.keepSideText(photo ? typedCaption(id, photo, "Sand and sea") : null);
  // Holds back the screen's reads of single messages, so that typing surely begins before the
  // waiting caption can open.
  const read = Promise.withResolvers<void>();
  const getMessage = (id: string) => read.promise.then(() => db.messages.getMessage(id));
  await show("", { messages: { ...db.messages, getMessage } });
  await userEvent.type(field, "Good");
  read.resolve();
  // The read is answered between two pieces of typing. An opened field would take the focus and
  // the rest of the sentence.
  await userEvent.keyboard(" morning to everybody");
  await expect.element(field).toHaveTextContent("Good morning to everybody");
  expect(page.getByTestId("media-viewer").query()).toBeNull();

  // Whoever opens it by hand meanwhile goes on with it as well.
  await page.getByTestId("media-tile").click();
  await expect.element(page.getByTestId("viewer-reply")).toBeVisible();
  await page.getByTestId(button).click();
  if (button === "viewer-more") await menuItem("Edit caption").click();
  // The field shows the kept words, not the stored caption.
  await expect.element(page.getByTestId(input)).toHaveValue("Sand and sea");

  // A fresh visit without any input: now the field opens by itself, also where the words were last
  // seen in the editor.
  await show();
  await expect.element(page.getByTestId("viewer-caption-field-input")).toHaveValue("Sand and sea");
});

test("a caption outlasts a visit at which an edited copy has its photo's place", async () => {
  const { db, session, show, sendPhoto } = await openPhotoScene();
  const photoOf = async (messageId: string) => (await db.messages.getMessage(messageId))?.assets?.[0];
  const messageId = await sendPhoto("Beach", 0);
  const [photo, copy] = [await photoOf(messageId), await photoOf(await sendPhoto("Copy", 90))];
  if (!photo || !copy) throw new Error("They have no photos.");
  session.keepSideText(typedCaption(messageId, photo, "Sand"));
  const swap = { messageId, assetId: photo.id, replacementId: copy.id };
  // The waiting text names the original photo, which its message no longer holds during the first
  // visit.
  const before = await db.replaceMessageAsset(swap);
  // Resolves once the message has been read and the viewer's code is loaded, the two things that
  // the waiting caption needs before it can open or stay. Going on earlier would undo the swap
  // before that visit had seen it.
  const read = Promise.withResolvers<unknown>();
  async function getMessage(id: string) {
    const message = await db.messages.getMessage(id);
    if (id === messageId) read.resolve(viewerSurfaces.load());
    return message;
  }
  await show("", { messages: { ...db.messages, getMessage } });
  await read.promise;

  // With the original back under its old id, the second visit finds the photo that the kept words
  // belong to.
  await db.undoReplaceMessageAsset({ messageId, editedId: copy.id, originalId: photo.id, ...before });
  await show();
  await expect.element(page.getByTestId("viewer-caption-field-input")).toHaveValue("Sand");
});
