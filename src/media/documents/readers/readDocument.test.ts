/*
 * Exercises readDocument from raw bytes to result: the size limits, the decoding of text, and a
 * thousand rounds of damaged input for the Markdown and docx readers.
 */
import { strToU8 } from "fflate";
import { expect, test } from "vitest";
import { normalizeMarks } from "@/domain";
import { wordFile, wordList, wordParagraph, wordRun, wordTable } from "@/testing/documents";
import { createRandom } from "@/testing/random";
import { DOCUMENT_MAX_BYTES } from "../documentModel";
import { readDocument } from "./readDocument";

test("the limits of bytes and of text", () => {
  const tooLarge = { ok: false, reason: "too_large" };
  expect(readDocument("text", new Uint8Array(DOCUMENT_MAX_BYTES + 1))).toEqual(tooLarge);
  // The recorded size alone is enough for a refusal, although only one byte is at hand.
  expect(readDocument("text", new Uint8Array(1), DOCUMENT_MAX_BYTES + 1)).toEqual(tooLarge);
  // Exactly at the byte limit the file is read, and its text is then clipped by the limit of
  // characters.
  expect(readDocument("text", new Uint8Array(DOCUMENT_MAX_BYTES))).toMatchObject({ clipped: true });
  expect(readDocument("markdown", strToU8("a".repeat(150_000)))).toMatchObject({ clipped: false });
});

test("plain text keeps its markers, and bad bytes don't stop it", () => {
  // The byte 0xff can't occur in UTF-8, so it is decoded to the replacement character.
  const bytes = new Uint8Array([...strToU8("\uFEFF*a*\r\n"), 0xff]);
  expect(readDocument("text", bytes)).toEqual({ ok: true, text: "*a*\n\uFFFD", marks: [], clipped: false });
});

test("a byte order mark tells UTF-16", () => {
  const littleEndian = Buffer.from("\uFEFFß世", "utf16le");
  // swap16 works in place, so it is given a copy; otherwise both cases would test the same bytes.
  const bigEndian = Buffer.from(littleEndian).swap16();
  for (const bytes of [littleEndian, bigEndian]) {
    expect(readDocument("text", bytes)).toMatchObject({ text: "ß世" });
  }
});

test("damaged files give sound marks or a refusal, and no reader fails inside", () => {
  const { below, pick } = createRandom(18);
  const soup = (pieces: string[]) => Array.from({ length: 30 }, () => pick(pieces)).join("");
  const body = wordParagraph(wordRun("a\t😀", "<w:b/>"), wordList(1)) + wordTable([wordParagraph("b")]);
  const zip = wordFile(body);
  for (let round = 0; round < 1000; round++) {
    // Three kinds of damage: random Markdown signs, a docx body cut at two independent places so
    // that a stretch is lost or doubled, and a zip with one byte overwritten.
    const results = [
      readDocument("markdown", strToU8(soup([..."*_~=`[]()!<>\\#- \t\na😀", "http://", "```", '"']))),
      readDocument("docx", wordFile(body.slice(0, below(body.length)) + body.slice(below(body.length)))),
      readDocument("docx", zip.with(below(zip.length), below(256))),
    ];
    for (const result of results) {
      // Marks that normalizeMarks returns unchanged are already in normal form. The reason
      // "unreadable" is what readDocument answers when a reader throws, so here it counts as a
      // failure.
      if (result.ok) expect(result.marks).toEqual(normalizeMarks(result.marks, result.text));
      else expect(result.reason).not.toBe("unreadable");
    }
  }
});
