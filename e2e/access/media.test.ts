/*
 * Walks what can be attached: photos in the viewer and the editor, a background and a video, and
 * documents in their readers. Each walk opens the short conversation, sends or attaches files made
 * on the spot, and then works the controls by keyboard through `enter`, which waits until a
 * control is enabled and the page is at rest. Layers are closed from the top down, and the focus
 * must end on the tile or row they were opened from. Where work takes time, the walk waits for a
 * sign of it on the page before it stops.
 */
import { expect } from "vitest";
import { pdfFile, wordFile, wordParagraph, wordStyle } from "@/testing/documents";
import { attachFile, clipFile, photoFile, sendAttachment } from "../../tools/sendAttachment.ts";
import { field } from "../support/writing.ts";
import { openShortConversation } from "./showcase.ts";
import { walk } from "./walker.ts";

walk("photos in the viewer and the editor", async (walker) => {
  const { page, find, part, enter, stop, leave } = walker;
  await openShortConversation(walker);
  await sendAttachment(page, await photoFile(page, 0), "At the lake");
  await sendAttachment(page, await photoFile(page, 90), "The canoe");
  await stop("photos in the timeline", field(page));
  await enter(find("button", "Conversation info"));
  await enter(part("info-gallery"));
  await page
    .getByTestId(/^gallery-item-/)
    .first()
    .waitFor();
  await stop("gallery with photos", page.locator(':has(> [data-testid="gallery-page"])'));
  await leave("gallery with photos", find("button", "Conversation info"));

  // `part` takes the last match, so this is the tile of the photo sent last.
  const tile = part("media-tile");
  await enter(tile);
  await part("viewer-strip-1").waitFor();
  await stop("viewer", part("media-viewer-close"));
  // The picture reacts to the keys once it is placed.
  const picture = part("viewer-page").locator("[data-testid=zoomable-image] > [style]");
  await picture.waitFor();
  for (const key of ["+", "+", "ArrowRight"]) await page.keyboard.press(key);
  await walker.rest();
  // Proves that the keys reached the picture: "+" twice enlarges it, and the arrow to the right
  // moves it 48 pixels to the left. The pattern is open after 1.56, so further digits don't
  // matter; two steps of 1.25 would give 1.5625.
  expect(await picture.getAttribute("style")).toMatch(/\(-48px, 0px\) scale\(1\.56/);
  await enter(part("viewer-more"));
  await stop("viewer's menu", find("menuitem", "Edit caption"));
  await enter(find("menuitem", "Edit caption"));
  await stop("caption's field", part("viewer-caption-field-input"));
  await leave("caption's field", part("viewer-more"));
  await enter(part("viewer-reply"));
  await stop("reply's field", part("viewer-reply-field-input"));
  await leave("reply's field", part("viewer-reply"));
  await enter(part("viewer-delete"));
  await stop("viewer's question", part("confirm-card-close"));
  await leave("viewer's question", part("viewer-delete"));

  await enter(part("viewer-edit"));
  await stop("photo editor", part("media-editor-cancel"));
  await enter(find("button", "Draw"));
  await stop("drawing", part("media-editor-draw-cancel"));
  await leave("drawing", find("button", "Draw"));
  await enter(find("button", "Crop"));
  await stop("cropping", part("media-editor-rotate"));
  // The order is fixed: the turn is made while cropping, the crop is then applied, and "done"
  // brings up the sheet that asks what becomes of the edit.
  for (const step of ["rotate", "crop-apply", "done"]) await enter(part(`media-editor-${step}`));
  await part("edit-result-sheet").waitFor();
  await stop("what becomes of an edit", part("edit-result-update"));
  // Escape doesn't yet give up the edit: the focus goes to "Cancel", and "Discard" is still to be
  // pressed before the tile has the focus again.
  await leave("what becomes of an edit", find("button", "Cancel"));
  await enter(find("button", "Discard"));
  await walker.focusIsOn("after a discarded edit", tile);
});

walk("the tray, a background and a video", async (walker) => {
  const { page, find, part, enter, stop, leave } = walker;
  await openShortConversation(walker);
  await attachFile(page, await photoFile(page, 0));
  const photo = part("tray-tile").getByRole("button").first();
  await photo.press("Shift+F10");
  await stop("tray's question", find("button", "Copy image"));
  await enter(find("button", "Set as background"));
  await stop("background", part("veil-55"));
  await enter(part("background-apply"));
  // The sheet has to be gone first, or the stop could examine the tray while it is still covered.
  await part("background-sheet").waitFor({ state: "detached" });
  await stop("tray over a background", photo);
  await enter(find("button", /^Remove attachment/));
  // With its tile gone the photo can't keep the focus, so it must pass to the button that opens
  // the composer's tools.
  await walker.focusIsOn("after the tray's last tile", part("composer-tools-trigger"));

  await sendAttachment(page, await clipFile(page, 15));
  await enter(part("media-tile"));
  // The stop waits for the video's end, so that it doesn't examine a playing one. While there is
  // no video element the result is undefined, and the wait goes on.
  await page.waitForFunction(
    () => document.querySelector<HTMLVideoElement>("[data-testid=video-view]")?.ended,
  );
  await stop("video", part("media-viewer-close"));
  await enter(part("viewer-edit"));
  await part("video-trim-bar").waitFor();
  await stop("trim sheet", part("video-trim-close"));
  await part("video-trim-handle-end").press("ArrowLeft");
  // The cut begins once its worker's script has arrived.
  let sendScript = () => {};
  // The function given to a promise runs at once, so `sendScript` is already the real one when it
  // is called below.
  const scriptSent = new Promise<void>((resolve) => {
    sendScript = resolve;
  });
  // This must be in place before the save, which asks for the script. The request is then held,
  // and the progress stays on the page long enough to be examined.
  await page.route(/videoWorker/, (route) => scriptSent.then(() => route.continue()));
  await enter(part("video-trim-save"));
  await part("video-trim-progress").waitFor();
  await stop("running trim", part("video-trim-save"));
  await enter(part("video-trim-cancel"));
  // The script is let go after the cancel, so the cancel is pressed while the cut is still
  // waiting, and the held request doesn't stay open.
  sendScript();
  await part("video-trim-progress").waitFor({ state: "detached" });
  await walker.focusIsOn("after running trim", part("video-trim-close"));
  await leave("trim sheet", find("button", "Cancel"));
  await enter(find("button", "Discard"));
  await walker.focusIsOn("after a discarded cut", part("media-tile"));

  await enter(part("media-tile"));
  await enter(part("viewer-pip"));
  // The element is null until the small window is there, and null keeps the wait going.
  await page.waitForFunction(() => document.pictureInPictureElement);
  await stop("picture-in-picture", part("media-tile"));
});

walk("documents", async (walker) => {
  const { page, find, part, enter, stop, leave } = walker;
  const file = (name: string) => page.getByTestId("file-row").filter({ hasText: name });
  await openShortConversation(walker);
  await sendAttachment(page, { name: "Log.pdf", content: pdfFile([["Open sea"], ["Harbour lights"]]) });
  await sendAttachment(page, {
    name: "Plan.docx",
    content: wordFile(wordParagraph("Sail", wordStyle("Heading1"))),
  });
  // The walk needs a file that the app shows without a preview; here it is a Word file's content
  // under a spreadsheet's name.
  await sendAttachment(page, { name: "Tides.xlsx", content: wordFile("") });
  // This one is attached but not sent, so the tray has a file while the timeline shows the other
  // three.
  await attachFile(page, { name: "Notes for the crossing.txt", content: "Wind" });
  await field(page).click();
  await stop("files in the timeline and the tray", field(page));

  await enter(file("Log.pdf"));
  await part("pdf-view").getByText("Open sea").waitFor();
  await stop("PDF", part("pdf-view"));
  await page.keyboard.press("+");
  await page.locator("[data-wide]").waitFor();
  await part("pdf-find").fill("harbour");
  // "harbour" meets "Harbour lights" whatever the case, and nothing else in the file, hence "1 of
  // 1".
  await part("pdf-find-count").getByText("1 of 1").waitFor();
  await stop("search in a PDF", part("pdf-find"));
  await enter(part("pdf-mode-text"));
  await part("pdf-text-text").waitFor();
  await stop("PDF's text", part("pdf-mode-text"));
  await enter(part("pdf-text-select-text"));
  await stop("selection in a document", find("textbox", "Select text"));
  await leave("selection in a document", part("pdf-text-select-text"));
  await leave("PDF", file("Log.pdf"));

  await enter(file("Plan.docx"));
  await part("document-text").waitFor();
  await stop("Word file", part("document-scroll"));
  await leave("Word file", file("Plan.docx"));
  await enter(file("Tides.xlsx"));
  await part("file-no-preview").waitFor();
  await stop("file without a preview", part("file-page"));
  await leave("file without a preview", file("Tides.xlsx"));
});
