/*
 * Checks the validation of media and documents, the change from paths to addresses, and the input
 * from which an asset is registered. Most cases are table rows that change a small valid base, so
 * each row shows just what matters to it. Expected strings are refusal codes, expected objects a
 * part of the answer.
 */
import { resolveObjectURL } from "node:buffer";
import { expect, test } from "vitest";
import { createBlobUrl } from "@/platform/files/blobUrl";
import { MAX_DOCUMENT_BYTES, type PickedDocument, validateDocument } from "./documentValidation";
import type { ImportCandidate, PickedMedia } from "./importOutcome";
import { asFileUri, MAX_MEDIA_BYTES, MEDIA_TYPES, validateMedia } from "./mediaValidation";
import { toRegisterInput } from "./registerImport";

/**
 * `toMatchObject` ignores fields that a row doesn't name, so an unexpected extra field won't fail
 * a test.
 */
const expectAnswer = (answer: unknown, expected: string | object) =>
  typeof expected === "string" ? expect(answer).toBe(expected) : expect(answer).toMatchObject(expected);

test.each<[Partial<PickedMedia>, string | object]>([
  [{ mimeType: "image/jpg" }, { mimeType: "image/jpeg", name: "Selected media.png" }],
  [{ mimeType: "application/octet-stream" }, { mimeType: "image/png" }],
  [{ uri: "file:///a.MOV?x.y", duration: 5 }, { metadata: { type: "video", duration: 5 } }],
  [{ fileSize: MAX_MEDIA_BYTES, duration: null }, { size: 52_428_800 }],
  [{ fileName: `\n${"a".repeat(300)}` }, { name: "a".repeat(255) }],
  [{ fileName: "Holiday.bat" }, { name: "Holiday.bat.png" }],
  [{ fileName: "Holiday.JPEG" }, { name: "Holiday.JPEG" }],
  [{ fileSize: MAX_MEDIA_BYTES + 1 }, "too_large"],
  [{ mimeType: "image/svg+xml" }, "unsupported_type"],
  [{ type: "video" }, "unsupported_type"],
  [{ uri: "file:///a.constructor" }, "unsupported_type"],
  [{ uri: "https://example.org/a.png" }, "invalid_file"],
  [{ fileSize: 0 }, "invalid_file"],
  [{ width: 1.5 }, "invalid_file"],
  [{ height: undefined }, "invalid_file"],
])("picked media %#", (picked, expected) => {
  // The base is a PNG of 0 × 0 without name or size. The row is spread last, so `height:
  // undefined` really takes the height away.
  expectAnswer(validateMedia({ uri: "file:///a.png", width: 0, height: 0, ...picked }), expected);
});

test("every photo and video that is taken may also be shown", () => {
  // Node resolves the blob URL back to its blob, whose type shows whether `createBlobUrl` kept the
  // one it was given.
  const shownTypeOf = (type: string) => resolveObjectURL(createBlobUrl(new Blob([]), type))?.type;
  for (const type of MEDIA_TYPES.values()) expect(shownTypeOf(type)).toBe(type);
});

test.each<[Omit<PickedDocument, "uri">, string | object]>([
  [{ name: "Report.PDF", size: 0 }, { mimeType: "application/pdf" }],
  [{ name: "notes.txt", mimeType: "Text/Plain; charset=utf-8" }, { mimeType: "text/plain" }],
  [{ name: "notes.txt", mimeType: "application/pdf" }, { mimeType: "application/pdf" }],
  [{ name: "letter.rtf", mimeType: "text/rtf" }, { mimeType: "text/rtf" }],
  [{ name: `${"😀".repeat(150)}.pdf` }, { name: `${"😀".repeat(125)}.pdf` }],
  [{ name: "report", mimeType: "application/pdf" }, "unsupported_type"],
  [{ name: "data.csv", mimeType: "text/html" }, "unsupported_type"],
  [{ name: "a.pdf", size: MAX_DOCUMENT_BYTES + 1 }, "too_large"],
  [{ name: " " }, "invalid_file"],
])("picked document %#", (picked, expected) => {
  // The address has no extension, so the ending can come only from the name. In the emoji row each
  // emoji takes two UTF-16 units: 125 of them and ".pdf" make 254, and one more would pass the 255
  // that a name may have.
  expectAnswer(validateDocument({ uri: "file:///a", ...picked }), expected);
});

test("a path becomes an address, and an address stays", () => {
  // The space in the second address stays unencoded, since only absolute paths are converted.
  expect(["/a b/c#.png", "file:///a b"].map(asFileUri)).toEqual(["file:///a%20b/c%23.png", "file:///a b"]);
});

test.each<[Partial<ImportCandidate>, object]>([
  [{ metadata: { type: "image", width: 0, height: 0 } }, { kind: "image", width: null, height: null }],
  [
    { mimeType: "image/gif", metadata: { type: "video", width: 4, height: 3, duration: 1234.6 } },
    { kind: "gif", width: 4, durationMs: 1235 },
  ],
  [{}, { kind: "file", width: null, durationMs: null, storageKey: "d-id" }],
])("the asset of candidate %#", (candidate, expected) => {
  // The cast lets a row leave out fields such as `displayName`. In the rows, a width of 0 becomes
  // null, a GIF stays a "gif" even with video metadata, and 1234.6 ms rounds to 1235.
  const whole = { id: "id", mimeType: "application/pdf", ...candidate } as ImportCandidate;
  expect(toRegisterInput("documents", whole)).toMatchObject(expected);
});
