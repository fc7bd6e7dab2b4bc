/*
 * Works the tools in a real browser, from the trigger through the menu to the camera and the
 * scanner. A canvas stands in for the camera, and a fake intake decides whether an import
 * succeeds. The tests look at what is on screen, at the tracks that were handed out and at the
 * files that reached the intake.
 */
import { afterEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { ChosenMedia } from "@/media/import/mediaImport";
import { pickFiles } from "@/platform/files/pickers";
import { drawPhoto } from "@/testing/mediaFiles";
import { renderWithHosts } from "@/testing/render";
import { ComposerToolsTrigger } from "./ComposerToolsTrigger";
import { MorphingComposerTools } from "./MorphingComposerTools";
import type { ComposerToolsProps } from "./toolsProps";
import { useMorphingComposerTools } from "./useMorphingComposerTools";

// With `spy` the module keeps its real code until a test gives `pickFiles` an answer.
vi.mock("@/platform/files/pickers", { spy: true });
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

const id = (name: string) => page.getByTestId(name);
/**
 * Without `exact`, "Camera" would also find "Camera options".
 */
const button = (name: string) => page.getByRole("button", { name, exact: true });

/**
 * The given props come last in the spread, so a test can override each default, `eligible`
 * included.
 */
function Host(props: Partial<ComposerToolsProps>) {
  const controller = useMorphingComposerTools();
  return (
    <div style={{ marginTop: "auto", width: 44 }}>
      <ComposerToolsTrigger controller={controller} label="Tools" onPress={controller.toggle} />
      <MorphingComposerTools
        controller={controller}
        eligible
        topInset={0}
        offers={{ photos: true, camera: true, scan: true }}
        mediaRoom={10}
        selectionKey=""
        onChoose={() => {}}
        onGalleryImport={async () => true}
        {...props}
      />
    </div>
  );
}

/** A camera that films a canvas, or a browser that refuses it. Answers the tracks that were handed out. */
function plugCamera(permission: PermissionState): MediaStreamTrack[] {
  const tracks: MediaStreamTrack[] = [];
  // A real `EventTarget`, so that listeners can be added to it as to a true permission status.
  const status = Object.assign(new EventTarget(), { state: permission });
  vi.spyOn(navigator.permissions, "query").mockResolvedValue(status as PermissionStatus);
  vi.spyOn(navigator.mediaDevices, "getUserMedia").mockImplementation(async () => {
    const canvas = Object.assign(document.createElement("canvas"), { width: 320, height: 240 });
    const stream = canvas.captureStream();
    // Drawn after the capture has begun, because a canvas stream takes a new frame when the canvas
    // changes.
    canvas.getContext("2d")?.fillRect(0, 0, 320, 240);
    tracks.push(...stream.getTracks());
    return stream;
  });
  return tracks;
}

/** An intake that answers in turn whether all was stored, and notes the name and width of what it was given. */
function intakeOf(...answers: boolean[]) {
  const given: string[][] = [];
  async function onGalleryImport(media: readonly ChosenMedia[]) {
    // Resolves each file as a real intake would, so the noted width is that of the finished
    // picture: 320 means that it came from the canvas camera.
    const picked = await Promise.all(media.map(({ resolve }) => resolve()));
    given.push(picked.map(({ fileName, width }) => `${fileName} ${width}`));
    // Once the answers have run out, each further import counts as failed.
    return answers.shift() ?? false;
  }
  return { given, onGalleryImport };
}

it("is worked by keys alone: Back leaves the panel, then the menu, and the focus comes home", async () => {
  plugCamera("denied");
  await renderWithHosts(<Host />);
  await userEvent.keyboard("{Tab}{Enter}");
  await expect.element(button("Expand editor")).toHaveFocus();
  await userEvent.keyboard("{ArrowDown}{ArrowDown}{Enter}");
  await expect.element(button("Open Settings")).toBeVisible();
  await expect.element(button("Back")).toHaveFocus();
  // A refusal that is already known must show the way to the settings without asking for the
  // camera.
  expect(navigator.mediaDevices.getUserMedia).not.toHaveBeenCalled();
  await userEvent.keyboard("{Escape}");
  await expect.element(button("Expand editor")).toHaveFocus();
  await userEvent.keyboard("{Escape}");
  await expect.element(button("Tools")).toHaveFocus();
  await expect.element(id("composer-tools-surface")).not.toBeInTheDocument();
});

it("leaves at once when it isn't eligible", async () => {
  const { rerender } = await renderWithHosts(<Host />);
  await button("Tools").click();
  await expect.element(button("Photos")).toBeVisible();
  await rerender(<Host eligible={false} />);
  // Looks once and doesn't poll, so a surface that was still on its way out would fail the test.
  expect(id("composer-tools-surface").query()).toBeNull();
});

it("stays with the camera after a failed import, and lets go of it after a good one", async () => {
  const tracks = plugCamera("granted");
  // The first import fails and the second succeeds, so the same panel has to serve two photos.
  const { given, onGalleryImport } = intakeOf(false, true);
  await renderWithHosts(<Host onGalleryImport={onGalleryImport} />);
  await button("Tools").click();
  await button("Camera").click();
  await button("Take photo").click();
  await expect.poll(() => given).toEqual([["Photo.jpg 320"]]);
  await button("Take photo").click();
  await expect.element(id("composer-tools-surface")).not.toBeInTheDocument();
  // A single track shows that the camera wasn't opened anew for the second photo, and "ended" that
  // it was released with the surface.
  expect(tracks.map((track) => track.readyState)).toEqual(["ended"]);
});

it("offers the flash only where a browser can fire one", async () => {
  plugCamera("granted");
  await renderWithHosts(<Host />);
  await button("Tools").click();
  await button("Camera").click();
  await button("Camera options").click();
  await expect.element(button("Flash: Auto")).toBeVisible();
  await button("Back").click();
  // Taken away between two visits to the camera, so the panel has to look for `ImageCapture` again
  // and not remember the first answer.
  vi.stubGlobal("ImageCapture", undefined);
  await button("Camera").click();
  await button("Camera options").click();
  // Waits for the open options first; otherwise the missing flash could just mean that they aren't
  // drawn yet.
  await expect.element(button("Flip camera")).toBeVisible();
  expect(button("Flash: Auto").query()).toBeNull();
});

it("leaves photos to the system's camera where a canvas gives back other pixels than were drawn", async () => {
  const tracks = plugCamera("granted");
  // Blank pixels, whatever was drawn before.
  const hidden = new ImageData(4, 4);
  vi.spyOn(OffscreenCanvasRenderingContext2D.prototype, "getImageData").mockReturnValue(hidden);
  await renderWithHosts(<Host />);
  await button("Tools").click();
  await button("Camera").click();
  await expect.element(button("Use the system camera")).toBeVisible();
  // Permission was granted, yet no stream may have been asked for.
  expect(tracks).toEqual([]);
});

it("asks before scanned pages are dropped, and keeps those that the app itself puts out of sight", async () => {
  plugCamera("granted");
  const { rerender } = await renderWithHosts(<Host selectionKey="scan" />);
  async function openScanner() {
    await button("Tools").click();
    await button("Scan document").click();
  }
  await openScanner();
  await button("Add page").click();
  await expect.element(button("Page 1")).toBeVisible();
  // Three ways out, and each must ask. Cancel has to leave the page in place for the next one.
  for (const leave of [
    () => userEvent.keyboard("{Escape}"),
    () => button("Back").click(),
    () => id("composer-tools-outside").click({ position: { x: 9, y: 9 } }),
  ]) {
    await leave();
    await button("Cancel").click();
    await expect.element(button("Page 1")).toBeVisible();
  }
  // Losing eligibility closes the tools without a question. With the same `selectionKey` the page
  // is there again afterwards.
  await rerender(<Host selectionKey="scan" eligible={false} />);
  await rerender(<Host selectionKey="scan" />);
  await openScanner();
  await expect.element(button("Page 1")).toBeVisible();
  await userEvent.keyboard("{Escape}");
  await button("Discard").click();
  // Discarding leads back to the menu, so the scanner opens without a press on "Tools".
  await button("Scan document").click();
  await expect.element(button("Import 0")).toBeVisible();

  // Holds back the encoding of one page, so that the scanner can be left and opened again while
  // the picture is still unfinished.
  const late = Promise.withResolvers<Blob>();
  vi.spyOn(OffscreenCanvas.prototype, "convertToBlob").mockReturnValueOnce(late.promise);
  await button("Add page").click();
  await userEvent.keyboard("{Escape}");
  await button("Discard").click();
  await button("Scan document").click();
  late.resolve(new Blob());
  // The next camera waits for the last one's picture.
  await expect.element(button("Add page")).toBeEnabled();
  // The late picture belongs to the discarded scan and must not turn up as a page of the new one.
  await expect.element(button("Import 0")).toBeVisible();
});

it("scans no more pages than the message has room for, and numbers them as they were taken", async () => {
  plugCamera("granted");
  const photo = new File([await drawPhoto({ width: 40, height: 30 })], "IMG.JPEG");
  // Three files for two free places: the room is 3, and one page from the camera is still there by
  // then.
  vi.mocked(pickFiles).mockResolvedValue([photo, photo, photo]);
  const { given, onGalleryImport } = intakeOf(true);
  await renderWithHosts(<Host onGalleryImport={onGalleryImport} mediaRoom={3} />);
  await button("Tools").click();
  await button("Scan document").click();
  for (const place of [1, 2]) {
    await button("Add page").click();
    await expect.element(button(`Page ${place}`)).toBeVisible();
  }
  // Pressing a page removes it, which leaves only the second one from the camera.
  await button("Page 1").click();
  await id("scan-system").click();
  await expect.element(id("scan-full")).toBeVisible();
  await expect.element(button("Add page")).toBeDisabled();
  await button("Import 3").click();
  // The widths tell the sources apart, 320 for the camera and 40 for the files. The page that
  // stayed keeps its number 2, while the chosen files count from 1 and lose their own name.
  await expect.poll(() => given).toEqual([["Scan 2.jpg 320", "Scan 1.jpg 40", "Scan 2.jpg 40"]]);
});
