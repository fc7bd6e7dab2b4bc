/*
 * Writes PDFs with `composeTextPdf` and reads them back with the library, comparing the extracted
 * text and, through `drawn`, the pixels of the page. Both are needed, since a glyph can extract
 * correctly and still draw as nothing.
 */
import { GlobalWorkerOptions, getDocument, OPS, type PDFPageProxy } from "pdfjs-dist/legacy/build/pdf.mjs";
import workerUrl from "pdfjs-dist/legacy/build/pdf.worker.mjs?url";
import { expect, onTestFinished, test } from "vitest";
import mark from "@/design/orvelline-mark.png?inline";
import { composeTextPdf } from "./composeTextPdf";
import { type PdfTextRun, pdfTextRun } from "./pdfTextRun";

GlobalWorkerOptions.workerSrc = workerUrl;

async function pagesOf(runs: PdfTextRun[]) {
  const written = (await composeTextPdf("Trip", mark.split(",")[1] as string, runs)) as Blob;
  const task = getDocument({ data: await written.arrayBuffer() });
  // Destroyed only when the test ends, because callers still render the pages returned here.
  onTestFinished(() => task.destroy());
  const pdf = await task.promise;
  const numbers = Array.from({ length: pdf.numPages }, (_, index) => index + 1);
  return Promise.all(
    numbers.map(async (number) => {
      const page = await pdf.getPage(number);
      const items = (await page.getTextContent()).items.filter((item) => "str" in item);
      return { page, items, text: items.map(({ str }) => str).join("") };
    }),
  );
}

/** Draws the page, and tells whether there is ink within 8 points above a baseline. */
async function drawn(page: PDFPageProxy) {
  const canvas = document.createElement("canvas");
  const viewport = page.getViewport({ scale: 1 });
  Object.assign(canvas, { width: viewport.width, height: viewport.height });
  await page.render({ canvas, viewport }).promise;
  // PDF positions count up from the bottom edge and canvas rows down from the top: a baseline of
  // 700 on a page 842 high reads rows 134 to 141. The page is drawn on opaque white, so a channel
  // under 200 means ink.
  return (left: number, baseline: number, width: number) =>
    canvas
      .getContext("2d")
      ?.getImageData(left, viewport.height - baseline - 8, width, 8)
      .data.some((channel) => channel < 200);
}

test("every script leaves ink and extracts whole, also what no font holds and is a picture", async () => {
  const lines = [
    "Ação ñ Łódź 2**10",
    "Привет, мир",
    "旅行の荷物リスト",
    "这是简体中文",
    "a != b",
    "بيتنا",
    "سلام",
    "ܫܠܡܐ",
    "🧦 ok 한 👨‍👩‍👧",
  ];
  const runs = lines.map((line, index) => pdfTextRun(`${line}\n`, { bold: index === 2, mono: index === 4 }));
  const [first] = await pagesOf(runs);
  if (!first) throw new Error("no page");
  expect(first.text).toContain(`Trip${lines.join("")}`);

  const hasInk = await drawn(first.page);
  for (const { str, transform, width } of first.items.filter(({ str }) => str.trim() !== "")) {
    // The string stands on both sides so that a failure names the text that left no ink.
    expect([str, hasInk(transform[4], transform[5], width)]).toEqual([str, true]);
  }
  const { fnArray } = await first.page.getOperatorList();
  expect(fnArray.filter((operation) => operation === OPS.paintImageXObject)).toHaveLength(5);
});

test("a line runs through struck words and what is between them", async () => {
  // The second line has the same text unstruck. It must be empty at the same spot, which shows
  // that the ink in the first comes from the stroke.
  const [first] = await pagesOf([pdfTextRun("a          b\n", { strike: true }), pdfTextRun("a          b")]);
  if (!first) throw new Error("no page");
  const hasInk = await drawn(first.page);
  const lines = first.items.filter(({ str }) => str.startsWith("a"));
  // Halfway through the blanks.
  expect(lines.map(({ transform: [, , , , x, y] }) => hasInk(x + 20, y, 2))).toEqual([true, false]);
});

test("long text flows over pages inside the margins, and loses nothing", async () => {
  // The 300 letters at the end have no blank to break at, so they must be split within the word to
  // stay inside the margin.
  const text = `${"socks ".repeat(1200)}${"x".repeat(300)}`;
  const pages = await pagesOf([pdfTextRun(text)]);
  expect(pages.length).toBeGreaterThan(1);
  const extracted = pages.map((page) => page.text).join("");
  // The input holds no digits, so dropping them removes only what the writer adds, and blanks are
  // left out on both sides because a line break may swallow one.
  expect(extracted.replace(/[\d ]/g, "")).toBe(`Trip${text.replaceAll(" ", "")}`);
  const ends = pages.flatMap(({ items }) => items.map(({ transform, width }) => transform[4] + width));
  expect(Math.max(...ends)).toBeLessThan(541);
});
