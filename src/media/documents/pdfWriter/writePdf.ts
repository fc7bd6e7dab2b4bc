/*
 * Lays out a PDF from top to bottom, with `y` as the top of the next line and `page` as the number
 * of the current page. Each paragraph is cut into words with their fonts chosen, filled into lines
 * and drawn piece by piece through one pen. The steps are awaited in turn, since they share `y`,
 * `page` and the pen's state.
 */
import { PDFDocument } from "pdfkit";
import { toBlob } from "pdfkit/output";
import { createFontBook } from "./fontBook";
import { fillLines, type MeasuredPiece, widthOf } from "./lines";
import { fontSize, type PdfTextRun, pdfTextRun } from "./pdfTextRun";
import { createPen } from "./pen";
import { inVisualOrder, paragraphsOf, wordsOf } from "./words";

// A4, in points.
const PAGE = { width: 595.28, height: 841.89, margin: 56 };
const BOTTOM = PAGE.height - PAGE.margin;
const RIGHT = PAGE.width - PAGE.margin;
const LOGO = { side: 26, gap: 10 };
const LINE_HEIGHT = 1.5;
const BLANK_LINE = 12;
/** A date or a heading doesn't stay behind at the foot of a page. */
const ROOM_FOR_WHAT_FOLLOWS = 26;

async function fetchFont(url: string): Promise<Uint8Array> {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`a font was answered with ${response.status}`);
  return new Uint8Array(await response.arrayBuffer());
}

/** Sets the runs on numbered pages, under the logo and the title. */
export async function writePdf(title: string, logoPngBase64: string, runs: PdfTextRun[]): Promise<Blob> {
  const document = new PDFDocument({
    font: null,
    size: [PAGE.width, PAGE.height],
    margin: 0,
    pdfVersion: "1.7",
    displayTitle: true,
    info: { Title: title, Creator: "Orvelline" },
  });
  // It settles only after `document.end()`, so it is handed back at the end and not awaited here.
  const written = toBlob(document);
  const fonts = createFontBook(fetchFont);
  // The font that holds a space also serves for unseen text; if it can't be fetched, the pen does
  // without.
  const [space] = await fonts([" "], pdfTextRun(" "), false);
  const pen = createPen(document, space?.face?.font);
  let page = 1;
  let y = PAGE.margin;

  async function drawLine(line: MeasuredPiece[], left: number, baseline: number): Promise<void> {
    let x = left;
    for (const piece of inVisualOrder(line)) {
      await pen.draw(piece, x, baseline);
      x += piece.width;
    }
  }

  async function numberPage(): Promise<void> {
    const { words } = await wordsOf([pdfTextRun(String(page++), { small: true })], fonts);
    for (const line of fillLines(words, RIGHT, pen.measure)) {
      await drawLine(line, (PAGE.width - widthOf(line)) / 2, BOTTOM + PAGE.margin / 2);
    }
  }

  async function setParagraph(paragraph: PdfTextRun[], left: number): Promise<void> {
    if (paragraph.length === 0) {
      y += BLANK_LINE;
      return;
    }
    const { words, rightToLeft } = await wordsOf(paragraph, fonts);
    const size = paragraph.reduce((largest, run) => Math.max(largest, fontSize(run)), 0);
    const leads = paragraph.every((run) => run.small || run.heading > 0);
    for (const line of fillLines(words, RIGHT - left, pen.measure)) {
      // A line of body text at 11 points takes 16.5; a heading of 17 needs 25.5 and 26 more. The
      // page is numbered before it is turned, as drawing goes to the current page.
      if (y + size * LINE_HEIGHT + (leads ? ROOM_FOR_WHAT_FOLLOWS : 0) > BOTTOM) {
        await numberPage();
        pen.turnPage();
        y = PAGE.margin;
      }
      // Lines of a right-to-left paragraph end at the right margin. The baseline lies 1.1 sizes
      // below the line's top, so 12.1 points for body text.
      await drawLine(line, rightToLeft ? RIGHT - widthOf(line) : left, y + size * 1.1);
      y += size * LINE_HEIGHT;
    }
  }

  const logo = document.openImage(`data:image/png;base64,${logoPngBase64}`);
  document.image(logo, PAGE.margin, y, { width: LOGO.side, height: LOGO.side });
  for (const paragraph of paragraphsOf([pdfTextRun(title, { heading: 1 })])) {
    await setParagraph(paragraph, PAGE.margin + LOGO.side + LOGO.gap);
  }
  y += 2 * BLANK_LINE;
  for (const paragraph of paragraphsOf(runs)) await setParagraph(paragraph, PAGE.margin);
  // The last page was never turned, so it still lacks its number.
  await numberPage();
  document.end();
  return written;
}
