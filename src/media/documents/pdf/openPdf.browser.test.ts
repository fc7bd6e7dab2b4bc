/*
 * Opens small PDFs built in memory through `openPdf` and its real worker, then checks the exact
 * text that comes out, or the kind of failure for bytes that can't be opened. The end of each test
 * aborts the signal, which ends the worker.
 */
import { expect, onTestFinished, test } from "vitest";
import { pdfFile, pdfOfObjects, pdfStream, protectedPdfFile } from "@/testing/documents";
import { openPdf } from "./openPdf";
import { pdfFailureKind } from "./pdfError";
import { extractPdfText, pdfPagesAsText } from "./pdfText";

function open(bytes: Uint8Array<ArrayBuffer>) {
  const life = new AbortController();
  onTestFinished(() => life.abort());
  return openPdf(new Blob([bytes]), life.signal);
}

// Stored highlights are offsets into this text. If a new version of the library changes it, they all move.
test("the text of a file stays the same for ever", async () => {
  // In a TJ array a number shifts the next piece by thousandths of the font size: 20 leaves
  // `kerned` whole, while -900 opens 10.8 points at size 12, which is read as a space.
  const first =
    "BT /F 12 Tf 40 550 Td (One  two) Tj 120 0 Td (column) Tj -120 -16 Td [(ker)20(ned)-900(gap)] TJ";
  const last = "BT /F 12 Tf 40 550 Td (\\256ne hy-) Tj 0 -16 Td (phen ) Tj 0 -60 Td ( far) Tj ET";
  const page = (contents: string) => `<< /Type /Page /Parent 2 0 R ${contents} >>`;
  const file = pdfOfObjects([
    "<< /Type /Catalog /Pages 2 0 R >>",
    "<< /Type /Pages /Count 3 /Kids [4 0 R 5 0 R 6 0 R] /MediaBox [0 0 420 595] /Resources << /Font << /F 3 0 R >> >> >>",
    "<< /Type /Font /Subtype /Type1 /BaseFont /Times-Roman >>",
    page("/Contents 7 0 R"),
    page(""),
    page("/Contents 8 0 R"),
    pdfStream(`${first} ET`),
    pdfStream(last),
  ]);
  // The blank page adds an empty string, so the two joins around it meet as four line breaks.
  const text = pdfPagesAsText(await extractPdfText(await open(file)));
  expect(text).toBe("One two column\nkerned gap\n\n\n\nfine hy-\nphen\nfar");
});

test.for<[string, Uint8Array<ArrayBuffer>, string]>([
  ["a protected", protectedPdfFile(), "encrypted"],
  ["a cut-off", pdfFile([["Text"]]).slice(0, 120), "failed"],
  ["an empty", new Uint8Array(), "failed"],
])("%s file is refused", async ([, bytes, kind]) => {
  expect(await open(bytes).catch(pdfFailureKind)).toBe(kind);
});
