/*
 * Drives the whole viewer in a real browser, through a host made of spies. A test calls open with
 * only the parts of host, request or message loading that matter to it, acts through clicks, keys
 * or touch, and then reads the screen or the host's calls. Much of the loading is asynchronous, so
 * expectations are mostly polled, and promises that stay pending hold a loading state still. Tests
 * that need real picture or video bytes import them first.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { MESSAGE_ACTIONS } from "@/message/actions";
import type { Asset } from "@/repositories/client";
import { makeClip } from "@/testing/clips";
import { touch } from "@/testing/finger";
import { drawPhoto } from "@/testing/mediaFiles";
import { renderWithHosts } from "@/testing/render";
import { testAsset } from "@/testing/viewer";
import { isStored } from "../import/importOutcome";
import { toRegisterInput } from "../import/registerImport";
import { chosenMedia, systemMedia } from "../import/systemMedia";
import type { LoadViewerMessage, MediaViewerHost, ViewerMessage } from "./host";
import { MediaViewer } from "./MediaViewer";
import type { ViewerRequest } from "./viewerSession";

const attachment = (name: string, messageId: string) => ({ ...testAsset(name), messageId, position: 0 });
/**
 * Each asset belongs to another message, so turning a page also changes the message. The order
 * matters too: b is second, which is where counts such as "2 / 3" come from.
 */
const [a, b, c] = [attachment("a", "A"), attachment("b", "B"), attachment("c", "C")];
const MEDIA = [a, b, c];
const LONG = "x".repeat(5000);

const id = (name: string) => page.getByTestId(name);
const actions = (...names: string[]) => MESSAGE_ACTIONS.filter(({ action }) => names.includes(action));
/**
 * Stays pending for good, which freezes whatever waits for it in its loading state.
 */
const never = () => new Promise<never>(() => {});
const messageB: ViewerMessage = {
  id: "B",
  text: "",
  marks: [],
  assets: MEDIA,
  createdAt: 0,
  holds: { text: true, isOriginal: false },
};
/**
 * Answers for whichever message is asked, with the same three assets and a text of 5000
 * characters.
 */
const load: LoadViewerMessage = async (messageId) => ({ ...messageB, id: messageId, text: LONG });

async function open(
  operations: Partial<MediaViewerHost>,
  wanted: Partial<ViewerRequest> = {},
  loadMessage = load,
) {
  const host = {
    openMessage: vi.fn(),
    runAction: vi.fn(),
    actionsFor: async () => actions("reply", "edit", "pin", "move", "favorite", "delete"),
    saveCaption: vi.fn(async () => {}),
    ...operations,
  };
  const onClose = vi.fn();
  // The request knows b alone unless a test passes more, while the loaded message lists three
  // assets. Since wanted is spread last, it can replace any of these.
  const request = { key: 1, assets: [b], assetId: "b", host, compose: false, ...wanted };
  await renderWithHosts(
    <MediaViewer request={request} loadMessage={loadMessage} onClose={onClose} onPip={() => {}} />,
  );
  return { host, onClose };
}

/**
 * Runs the real import, so the viewer finds actual bytes behind the asset. A file that isn't
 * stored throws here with its outcome, rather than showing up later as a puzzling missing picture.
 */
async function imported(content: Blob, name: string) {
  const outcome = await systemMedia.importFile(chosenMedia(content, name), () => true);
  if (!isStored(outcome)) throw new Error(JSON.stringify(outcome));
  return { ...testAsset(outcome.candidate.id), ...toRegisterInput("media", outcome.candidate) };
}

/**
 * Leaves the menu closed again and waits until it is gone, so that polling can call this
 * repeatedly without clicking into a menu that is still open.
 */
async function menuTitles() {
  await id("viewer-more").click();
  const rows = page.getByRole("menuitem");
  await expect.element(rows.first()).toBeVisible();
  const titles = rows.elements().map((row) => row.textContent);
  await userEvent.keyboard("{Escape}");
  await expect.element(rows.first()).not.toBeInTheDocument();
  return titles;
}

test("while a message and its actions load, nothing of the page before is offered", async () => {
  const all = actions("reply", "edit", "pin", "move", "delete");
  // On b both parts are there. C's actions stay pending, which leaves only the way to the message
  // and a disabled delete button. A's actions arrive but its message doesn't, so Pin and Move are
  // offered and "Edit caption", which needs the message, is not.
  await open(
    { actionsFor: async (messageId) => (messageId === "C" ? never() : all) },
    { assets: MEDIA },
    (messageId) => (messageId === "A" ? never() : load(messageId)),
  );
  await expect.poll(menuTitles).toEqual(["Edit caption", "Pin", "Move", "Go to the message"]);
  await userEvent.keyboard("{ArrowRight}");
  // Read once and not polled: polling would forgive entries of b that linger for a moment after
  // the page was turned.
  expect(await menuTitles()).toEqual(["Go to the message"]);
  await expect.element(id("viewer-delete")).toHaveAttribute("aria-disabled", "true");
  await userEvent.keyboard("{ArrowLeft}{ArrowLeft}");
  await expect.poll(menuTitles).toEqual(["Pin", "Move", "Go to the message"]);
});

test("a long caption survives a late widening and a failed save, and goes to its own message", async () => {
  // Held back until the field is open and typed in. Then the list grows from b alone to three,
  // which moves b from the first place to the second under the open editor.
  const media = Promise.withResolvers<Asset[]>();
  // Only the first save fails. The field has to stay open with its text for the second click, so
  // both calls carry the same 5001 characters.
  const saveCaption = vi.fn(async () => {}).mockRejectedValueOnce(new Error("full"));
  await open({ media: () => media.promise, saveCaption });
  await expect.element(id("viewer-caption")).toBeVisible();
  await id("viewer-more").click();
  await page.getByRole("menuitem", { name: "Edit caption" }).click();
  await userEvent.keyboard("!");
  media.resolve(MEDIA);
  await expect.element(id("media-viewer-count")).toHaveTextContent("2 / 3");
  await id("viewer-caption-field-submit").click();
  await id("viewer-caption-field-submit").click();
  await expect.element(id("viewer-caption-field")).not.toBeInTheDocument();
  expect(saveCaption.mock.calls).toEqual(Array(2).fill(["B", { text: `${LONG}!`, marks: [] }, undefined]));
});

const captioned = { ...b, caption: "Mine" };
// The last two columns are the text that the field starts with and the third argument of
// saveCaption: the photo that gets the caption, or undefined when the message's text is changed.
// With three photos and no text, b itself gets "!"; with b alone, the message does. In the first
// row "Mine" can only come from the loaded message, as the request's b has no caption.
test.each([
  ["a photo's own caption", { assets: [a, captioned], text: "All" }, "Mine", captioned],
  ["the text over a photo without one", { text: "All" }, "All", undefined],
  ["the first words about one of several photos", {}, "", b],
  ["the first words about a photo alone", { assets: [b] }, "", undefined],
])("'Edit caption' changes %s", async (_, message, before, photo) => {
  const { host } = await open({}, {}, async () => ({ ...messageB, ...message }));
  await expect.poll(menuTitles).toContain("Edit caption");
  await id("viewer-more").click();
  await page.getByRole("menuitem", { name: "Edit caption" }).click();
  await userEvent.keyboard("!");
  await id("viewer-caption-field-submit").click();
  await expect.element(id("viewer-caption-field")).not.toBeInTheDocument();
  expect(vi.mocked(host.saveCaption).mock.calls).toEqual([["B", { text: `${before}!`, marks: [] }, photo]]);
});

test("what was being written about a photo alone is in the field, which shows it whole in any width", async () => {
  // The viewport outlives a test, so its size is put back for those that follow.
  onTestFinished(() => page.viewport(390, 844));
  const typed = "half-written ".repeat(4).trim();
  await open({ takeTypedCaption: () => typed }, {}, async () => ({ ...messageB, assets: [b] }));
  await expect.poll(menuTitles).toContain("Edit caption");
  await id("viewer-more").click();
  await page.getByRole("menuitem", { name: "Edit caption" }).click();
  const field = id("viewer-caption-field-input");
  await expect.element(field).toHaveValue(typed);
  await page.viewport(300, 844);
  // A difference of zero means that no line of the text is hidden below the field's edge. It is
  // polled because the height has to follow the narrower width.
  await expect.poll(() => field.element().scrollHeight - field.element().clientHeight).toBe(0);
});

test("a swipe that begins on the caption turns the page", async () => {
  await open({}, { assets: MEDIA });
  await expect.element(id("viewer-caption")).toBeVisible();
  // Leftward from b, the second of three, so the next page is the third.
  touch(id("viewer-caption").element()).move(-20, 0).move(-300, 0).lift();
  await expect.element(id("media-viewer-count")).toHaveTextContent("3 / 3");
});

test("Back closes the card before the viewer; a host that can't write is handed the action", async () => {
  const { host, onClose } = await open({});
  await id("viewer-favorite").click();
  await id("viewer-delete").click();
  await expect.element(id("confirm-card")).toHaveTextContent("3 attachments and the text");
  await userEvent.keyboard("{Escape}");
  await expect.element(id("confirm-card")).not.toBeInTheDocument();
  // Neither the favorite nor the dismissed card closed the viewer, so the one onClose expected at
  // the end belongs to the reply. The dismissed deletion is missing from the host's calls as well.
  expect(onClose).not.toHaveBeenCalled();
  await id("viewer-reply").click();
  await expect
    .poll(() => vi.mocked(host.runAction).mock.calls)
    .toEqual([
      ["B", "favorite"],
      ["B", "reply"],
    ]);
  expect(onClose).toHaveBeenCalledOnce();
});

test("a preview has no toolbar and no menu, but its caption and its editor", async () => {
  // The host offers more media that would never arrive. A preview shows just what is staged, so it
  // must not even ask.
  const [editImage, media] = [vi.fn(), vi.fn(never)];
  const staged = { ...testAsset("b"), caption: "Mine" };
  await open({ editImage, media }, { assets: [staged], compose: true });
  await expect.element(id("viewer-caption")).toHaveTextContent("Mine");
  await expect.element(id("viewer-title")).toHaveTextContent("Preview");
  expect([id("viewer-toolbar").query(), id("viewer-more").query()]).toEqual([null, null]);
  await id("viewer-edit").click();
  await expect.poll(() => editImage.mock.calls).toEqual([[staged]]);
  expect(media).not.toHaveBeenCalled();
});

test("of photos just sent, the opened one is shown itself, and the next by its thumbnail", async () => {
  const photos = [];
  for (const height of [30, 60]) {
    photos.push(await imported(await drawPhoto({ width: 1600, height }), "a.jpg"));
  }
  // Their heights, for their thumbnails are 24 and 48 high. A busy machine may load one twice.
  const loaded = new Set<number>();
  // The height tells which file was loaded: 30 is the first photo itself and 48 the second one's
  // thumbnail, while 24 or 60 would mean the wrong choice. Pictures outside the pages don't count.
  const onLoad = ({ target }: Event) => {
    const image = target as HTMLImageElement;
    if (image.closest("[data-testid=viewer-pages]")) loaded.add(image.naturalHeight);
  };
  // Load events of images don't bubble, so the document hears them only in the capture phase.
  document.addEventListener("load", onLoad, true);
  await open({}, { assets: photos, assetId: photos[0]?.id });
  await expect.poll(() => loaded).toEqual(new Set([30, 48]));
  document.removeEventListener("load", onLoad, true);
});

test("a video whose picture can't be decoded says so, and its sound plays", async () => {
  const bytes = new Uint8Array(await (await makeClip(1)).arrayBuffer());
  // One character per byte makes the position in the string the offset in the file. If the codec's
  // name weren't found, the offset of -1 would make the next step throw.
  const codecAt = String.fromCharCode(...bytes).indexOf("vp09");
  // "none" is as long as "vp09", so nothing else in the file moves and only the picture track
  // becomes unreadable.
  bytes.set(new TextEncoder().encode("none"), codecAt);
  const video = await imported(new Blob([bytes]), "a.mp4");
  await open({}, { assets: [video], assetId: video.id });
  await expect.element(page.getByText("This browser can’t show this attachment.")).toBeVisible();
  await expect.poll(() => (id("video-view").element() as HTMLVideoElement).currentTime).toBeGreaterThan(0);
});

test("a document whose file is missing says so, and so does sharing it", async () => {
  // This one skips the import, so there is no stored file behind its id.
  const document = { ...testAsset("d", "file"), mimeType: "application/x-plan", displayName: "Plan.xyz" };
  await open({}, { assets: [document], assetId: "d" });
  const notice = id("file-no-preview");
  await expect.element(notice.getByText("Attachment unavailable")).toBeVisible();
  await expect.element(notice.getByRole("button")).not.toBeInTheDocument();
  await id("viewer-share").click();
  await expect.element(id("alert").getByText("Attachment unavailable")).toBeVisible();
});
