/*
 * Turns the bytes of a Word file into plain text with marks over ranges of it. `readDocx` first
 * lists the sizes in the zip, then finds, unpacks and parses the document and style parts.
 * `readBody` walks the tree and adds a line for each paragraph or table row to one growing text,
 * while `readRow` and `readCell` build a row in a text of its own. Marks are offsets, so a step
 * that shortens or prefixes a text must move them too. Errors are thrown up to `readDocx`, which
 * turns them into a reason.
 */
import { unzipSync } from "fflate";
import { type BlockMarkType, HEADING_TYPES, type MarkedText } from "@/domain";
import {
  clipDocument,
  DOCUMENT_MAX_BYTES,
  DOCUMENT_MAX_CHARS,
  type DocumentReadResult,
} from "../documentModel";
import { appendText } from "./appendText";
import { decodeText } from "./decodeText";
import { readParagraph, readStyleLevels, type StyleLevels } from "./docxParagraph";
import { attribute, childNamed, elementsOf, localName, parseXml, type XmlElement, XmlError } from "./xml";

const DOCUMENT_PART = "word/document.xml";
const STYLES_PART = "word/styles.xml";
/** As some programs name them, such as "word/document2.xml". */
const NUMBERED_DOCUMENT_PART = /^word\/document\d+\.xml$/;
const NUMBERED_STYLES_PART = /^word\/styles\d+\.xml$/;
const RELATIONSHIPS_PART = "_rels/.rels";
const PART_MAX_BYTES = 12 * 1024 * 1024;

const BODY_WRAPPERS = ["sdt", "sdtContent", "customXml"];
const CELL_WRAPPERS = [...BODY_WRAPPERS, "tbl", "tr", "tc"];

const isBlank = (text: string) => !/\S/.test(text);

type PartSizes = ReadonlyMap<string, number>;

/** The unpacked size of each entry, as the directory lists it. Nothing is unpacked. */
function listParts(bytes: Uint8Array): PartSizes {
  const sizes = new Map<string, number>();
  unzipSync(bytes, {
    filter({ name, originalSize }) {
      // `unpackPart` takes the first entry of a name, so the size kept must be that entry's.
      if (!sizes.has(name)) sizes.set(name, originalSize);
      return false;
    },
  });
  return sizes;
}

/** The library stops at the listed size, so that caps what is really unpacked. Of one name only the first counts. */
function unpackPart(bytes: Uint8Array, sizes: PartSizes, wanted: string | undefined): Uint8Array | undefined {
  if (wanted === undefined) return undefined;
  if ((sizes.get(wanted) ?? 0) > PART_MAX_BYTES) throw new XmlError("too_large");
  // `delete` is true just the first time, so a second entry of the same name isn't unpacked over
  // the first.
  const left = new Set([wanted]);
  return unzipSync(bytes, { filter: ({ name }) => left.delete(name) })[wanted];
}

const parsePart = (part: Uint8Array = new Uint8Array()) => parseXml(decodeText(part));

function findPart(sizes: PartSizes, usual: string, numbered: RegExp): string | undefined {
  return sizes.has(usual) ? usual : [...sizes.keys()].find((name) => numbered.test(name));
}

/**
 * The usual name wins, then the package's relationships, then a numbered name. Trouble with the
 * relationships, even their size, only moves the search on.
 */
function findDocumentPart(bytes: Uint8Array, sizes: PartSizes): string | undefined {
  if (sizes.has(DOCUMENT_PART)) return DOCUMENT_PART;
  try {
    const relationships = elementsOf(parsePart(unpackPart(bytes, sizes, RELATIONSHIPS_PART)));
    const main = relationships.find((each) => attribute(each, "Type")?.endsWith("/officeDocument"));
    const target = attribute(main, "Target")?.replace(/^\//, "");
    if (target && sizes.has(target)) return target;
  } catch {
    // Without readable relationships the name has to do.
  }
  return findPart(sizes, DOCUMENT_PART, NUMBERED_DOCUMENT_PART);
}

function styleLevelsOf(part: Uint8Array | undefined): StyleLevels {
  try {
    return readStyleLevels(parsePart(part));
  } catch {
    // Without the styles' names, headings are still found by their ids.
    return new Map();
  }
}

/** Each run of tabs and line feeds becomes one space; the marks move with their characters. */
function flattened({ text, marks }: MarkedText): MarkedText {
  const flat = text.replace(/[\t\n]+/g, " ");
  // Equal length means that each tab or line feed stood alone and kept its place, so the marks
  // still hold.
  if (flat.length === text.length || marks.length === 0) return { text: flat, marks };
  const collapses = (index: number) => text[index] === "\t" || text[index] === "\n";
  // Maps each old index to its new one. "d\t\ne" becomes "d e" with the places 0, 1, 1, 2, so a
  // mark 3-4 on the "e" moves to 2-3.
  const placeOf = new Int32Array(text.length);
  for (let index = 1, place = 0; index < text.length; index++) {
    if (!collapses(index) || !collapses(index - 1)) place += 1;
    placeOf[index] = place;
  }
  // An end is exclusive and may lie just past the array, so it is found from the last character
  // covered, plus one.
  const moved = marks.map(({ start, end, type }) => ({
    start: placeOf[start] as number,
    end: (placeOf[end - 1] as number) + 1,
    type,
  }));
  return { text: flat, marks: moved };
}

/**
 * Adds to the same `cell` on the way down, so a table within a cell joins its text, with spaces
 * between the paragraphs.
 */
function readCell(cell: MarkedText, parent: XmlElement, levels: StyleLevels): MarkedText {
  for (const child of elementsOf(parent)) {
    const name = localName(child.name);
    if (CELL_WRAPPERS.includes(name)) readCell(cell, child, levels);
    if (name !== "p") continue;
    const paragraph = readParagraph(child, levels);
    if (!isBlank(paragraph.text)) appendText(cell, cell.text === "" ? "" : " ", flattened(paragraph));
  }
  return cell;
}

/** The rows of a table, or the cells of a row, of which any may stand in a content control. */
function piecesOf(parent: XmlElement, name: "tr" | "tc"): XmlElement[] {
  // It looks into wrappers but not into a row or cell it has found, so the rows of a nested table
  // aren't taken for the outer one's.
  return elementsOf(parent).flatMap((child) => {
    if (BODY_WRAPPERS.includes(localName(child.name))) return piecesOf(child, name);
    return localName(child.name) === name ? [child] : [];
  });
}

function readRow(row: XmlElement, levels: StyleLevels): MarkedText {
  const line: MarkedText = { text: "", marks: [] };
  // An empty cell still gets its tab, which keeps the columns in step: "a", "" and "b" give
  // "a\t\tb".
  for (const [index, cell] of piecesOf(row, "tc").entries()) {
    appendText(line, index === 0 ? "" : "\t", readCell({ text: "", marks: [] }, cell, levels));
  }
  return line;
}

function readBody(body: XmlElement, levels: StyleLevels): MarkedText {
  const whole: MarkedText = { text: "", marks: [] };
  // Starting as true drops blank lines at the top; later ones in a row shrink to one.
  let lastWasBlank = true;

  function pushLine(prefix: string, line: MarkedText, block?: BlockMarkType): void {
    const blank = isBlank(line.text);
    if (blank && lastWasBlank) return;
    if (whole.text !== "") whole.text += "\n";
    appendText(whole, prefix, line, blank ? undefined : block);
    lastWasBlank = blank;
  }

  function walk(container: XmlElement): void {
    for (const child of elementsOf(container)) {
      const name = localName(child.name);
      if (BODY_WRAPPERS.includes(name)) walk(child);
      if (name === "tbl") for (const row of piecesOf(child, "tr")) pushLine("", readRow(row, levels));
      if (name !== "p") continue;
      const { heading, listLevel, ...line } = readParagraph(child, levels);
      // A `heading` of 0 asks for index -1, which is undefined, so the line gets no block mark.
      if (listLevel === null) pushLine("", line, HEADING_TYPES[heading - 1]);
      else if (!isBlank(line.text)) pushLine(`${"  ".repeat(listLevel)}- `, line, HEADING_TYPES[heading - 1]);
    }
  }

  walk(body);
  return whole;
}

function withoutLastLineFeeds(text: string): string {
  let end = text.length;
  while (text[end - 1] === "\n") end -= 1;
  return text.slice(0, end);
}

/** The text and marks of a Word file: a line for each paragraph and each row of a table. It never throws. */
export function readDocx(bytes: Uint8Array, maxChars = DOCUMENT_MAX_CHARS): DocumentReadResult {
  if (bytes.length > DOCUMENT_MAX_BYTES) return { ok: false, reason: "too_large" };
  try {
    const sizes = listParts(bytes);
    const document = unpackPart(bytes, sizes, findDocumentPart(bytes, sizes));
    // Unpacked out here and not in `styleLevelsOf`, whose catch would let a style part over the
    // limit pass as merely unreadable.
    const styles = unpackPart(bytes, sizes, findPart(sizes, STYLES_PART, NUMBERED_STYLES_PART));
    const root = parsePart(document);
    const body = localName(root.name) === "document" ? childNamed(root, "body") : undefined;
    if (!body) return { ok: false, reason: "malformed" };
    const { text, marks } = readBody(body, styleLevelsOf(styles));
    return { ok: true, ...clipDocument(withoutLastLineFeeds(text), marks, maxChars) };
  } catch (error) {
    const tooLarge = error instanceof XmlError && error.reason === "too_large";
    return { ok: false, reason: tooLarge ? "too_large" : "malformed" };
  }
}
