/*
 * Checks how a file is shown and what its kind is called, judged by its name, MIME type and size.
 * Each row holds the name, the type, the expected way of showing it and the English label.
 */
import { expect, test } from "vitest";
import { en } from "@/strings/tables/en";
import { documentKind, friendlyFileKind, isPdf, isTextPreviewable } from "./fileKinds";

// An ending has at most eight characters, so "notes.ninechars" counts as having none and gets the
// bare label.
test.for([
  ["Report.DOCX", "application/octet-stream", "docx", "Word document"],
  ["README", "Text/Plain; charset=utf-8", "text", "File"],
  ["notes.md", "text/plain", "markdown", "Markdown document"],
  ["data.json", "text/plain", "raw", "File JSON"],
  ["budget.CSV", "text/csv", "raw", "Spreadsheet"],
  ["scan.pdf", "application/octet-stream", "pdf", "PDF document"],
  ["scan", "application/pdf; v=1", "none", "File"],
  ["backup.tar.gz", "application/gzip", "none", "Archive"],
  ["notes.ninechars", "application/octet-stream", "none", "File"],
] as const)("%s as %s", ([displayName, mimeType, shown, label]) => {
  const file = { displayName, mimeType, sizeBytes: 100 };
  const raw = isTextPreviewable(file) ? "raw" : "none";
  // Asks in the order of the viewer's page: PDF, then a reader, then raw text.
  expect(isPdf(file) ? "pdf" : (documentKind(file) ?? raw)).toBe(shown);
  expect(friendlyFileKind(file, en)).toBe(label);
  // One byte over 2 * 1024 * 1024; the size is checked first, so even a text type is turned down.
  expect(isTextPreviewable({ ...file, sizeBytes: 2_097_153 })).toBe(false);
});
