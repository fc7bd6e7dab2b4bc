/*
 * Checks on both ways in, a paste event and a reading of the clipboard, when a picture is taken
 * and when the words beside it win.
 */
import { expect, it, vi } from "vitest";
import { pastedImages, readImageOrText } from "./clipboardImages";

// The number is how many pictures should come. Text counts as words only beside HTML, so the file
// name loses; the address has HTML beside it but is only a link; "Rent 900" has HTML and is real
// text, so it wins.
it.each([
  ["a screenshot", {}, 1],
  ["a file with its name", { "text/plain": "a.png" }, 1],
  ["a page's picture with its address", { "text/html": "<img>", "text/plain": "https://a.example/a.png" }, 1],
  ["a spreadsheet's cells with a picture of them", { "text/html": "<table>", "text/plain": "Rent\t900" }, 0],
])("takes a picture from the paste of %s, unless words would be lost", async (_, texts, count) => {
  const clipboardData = new DataTransfer();
  for (const [type, text] of Object.entries(texts)) clipboardData.setData(type, text);
  clipboardData.items.add(new File(["x"], "a.png", { type: "image/png" }));
  expect(pastedImages(new ClipboardEvent("paste", { clipboardData }))).toHaveLength(count);

  vi.spyOn(navigator.clipboard, "read").mockResolvedValue([
    new ClipboardItem({ ...texts, "image/png": new Blob(["x"], { type: "image/png" }) }),
  ]);
  const read = await readImageOrText();
  // Picture and text exclude each other: a name or an address is dropped once the picture is
  // taken.
  expect([read?.image ? 1 : 0, read?.text]).toEqual(count ? [1, ""] : [0, "Rent\t900"]);
});
