import { expect, it } from "vitest";
import { pastedImages } from "./clipboardImages";

it.each([
  ["a screenshot", {}, 1],
  ["a file with its name", { "text/plain": "a.png" }, 1],
  ["a page's picture with its address", { "text/html": "<img>", "text/plain": "https://a.example/a.png" }, 1],
  ["a spreadsheet's cells with a picture of them", { "text/html": "<table>", "text/plain": "Rent\t900" }, 0],
])("takes a picture from the paste of %s, unless words would be lost", (_, texts, count) => {
  const clipboardData = new DataTransfer();
  for (const [type, text] of Object.entries(texts)) clipboardData.setData(type, text);
  clipboardData.items.add(new File(["x"], "a.png", { type: "image/png" }));
  expect(pastedImages(new ClipboardEvent("paste", { clipboardData }))).toHaveLength(count);
});
