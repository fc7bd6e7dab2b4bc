/*
 * Turns Markdown, line by line, into one text with marks whose positions refer to that text.
 * Outside a fence, blockOf splits a line into a prefix, its content and a block type, and
 * parseInline then resolves the content. Inside a fence, lines are added untouched as code. The
 * open fence is the state carried from line to line, and clipDocument makes the final cut. Plain
 * text shares only the clean-up of line ends and the clipping.
 */
import { type BlockMarkType, HEADING_TYPES, type MarkedText } from "@/domain";
import { clipDocument, DOCUMENT_MAX_CHARS, type DocumentText } from "../documentModel";
import { appendText } from "./appendText";
import { parseInline } from "./markdownInline";

interface Block {
  /**
   * Shown before the content but never parsed for inline markers.
   */
  prefix: string;
  content: string;
  type?: BlockMarkType;
}

/** Backticks open a block only where no other follows in the line: "```a```" is code within a line. */
const FENCE = /^\s{0,3}(```+(?=[^`]*$)|~~~+)/;
/**
 * Matches runs of either character. readMarkdown also requires the line to begin with the opening
 * fence, so after "```" a "````" closes the block, while "~~~" remains code.
 */
const CLOSING_FENCE = /^\s{0,3}[`~]+\s*$/;
const HEADING = /^ {0,3}(#{1,6})[ \t]+/;
const QUOTE = /^ {0,3}>/;
const BULLET = /^([ \t]*)[-*+][ \t]+/;
const NUMBER = /^[ \t]*\d{1,9}[.)][ \t]+/;

const withLineFeeds = (source: string) => source.replace(/^\uFEFF/, "").replace(/\r\n?/g, "\n");
const tabsAsSpaces = (prefix: string) => prefix.replaceAll("\t", "  ");

/** By hand, because a pattern that is anchored only at the end is tried from every position. */
function trimEnd(text: string, characters: string): string {
  let end = text.length;
  while (end > 0 && characters.includes(text[end - 1] as string)) end -= 1;
  return text.slice(0, end);
}

/**
 * Closing hashes go only if a blank precedes them: "Title ##" becomes "Title", but in "C#" nothing
 * is trimmed between "C" and the hash, so the content stays whole.
 */
function withoutClosingHashes(rest: string): string {
  const content = trimEnd(rest, " \t");
  const beforeHashes = trimEnd(content, "#");
  const title = trimEnd(beforeHashes, " \t");
  return title.length < beforeHashes.length ? title : content;
}

/**
 * Expects a line that QUOTE matched, so that a ">" is found. Nested markers go too: in "> > a" the
 * position moves from 0 to 2 to 4, which leaves "a".
 */
function withoutQuoteMarkers(line: string): string {
  let at = line.indexOf(">");
  while (line[at] === ">") at += line[at + 1] === " " || line[at + 1] === "\t" ? 2 : 1;
  return line.slice(at);
}

/** Three or more dashes, or stars, with nothing but blanks between them. */
function isThematicBreak(line: string): boolean {
  return /^(?:-[- \t]*|\*[* \t]*)$/.test(line) && /^(?:\S[ \t]*){3}/.test(line);
}

function blockOf(line: string): Block {
  const heading = HEADING.exec(line);
  if (heading) {
    // Levels four to six share the third type: "####" gives min(4, 3) - 1 = 2 as the index.
    const type = HEADING_TYPES[Math.min((heading[1] as string).length, 3) - 1];
    return { prefix: "", content: withoutClosingHashes(line.slice(heading[0].length)), type };
  }
  if (QUOTE.test(line)) return { prefix: "", content: withoutQuoteMarkers(line), type: "quote" };
  // "- - -" looks like a bullet as well. The check for a break keeps it from becoming a list item,
  // and it falls through to the end, where it stays as written.
  const bullet = BULLET.exec(line);
  if (bullet && !isThematicBreak(line)) {
    return { prefix: `${tabsAsSpaces(bullet[1] as string)}- `, content: line.slice(bullet[0].length) };
  }
  const number = NUMBER.exec(line)?.[0] ?? "";
  return { prefix: tabsAsSpaces(number), content: line.slice(number.length) };
}

function* linesOf(text: string): Generator<string> {
  // With "<=" a text that ends in a line feed yields a last empty line, and an empty text yields
  // one line.
  for (let start = 0; start <= text.length; ) {
    const feed = text.indexOf("\n", start);
    const end = feed < 0 ? text.length : feed;
    yield text.slice(start, end);
    start = end + 1;
  }
}

/** Every line of the file gives one line of text, except the fences of code. HTML and tables stay as written. */
export function readMarkdown(source: string, maxChars = DOCUMENT_MAX_CHARS): DocumentText {
  const whole: MarkedText = { text: "", marks: [] };
  let lines = 0;
  let fence: string | undefined;

  function addLine(prefix: string, piece: MarkedText, type?: BlockMarkType): void {
    // Counts lines instead of testing for empty text, because an empty first line needs its line
    // feed too.
    if (lines++ > 0) whole.text += "\n";
    appendText(whole, prefix, piece, type);
  }

  for (const line of linesOf(withLineFeeds(source))) {
    if (fence === undefined) {
      fence = FENCE.exec(line)?.[1];
      if (fence !== undefined) continue;
      const { prefix, content, type } = blockOf(line);
      addLine(prefix, parseInline(content), type);
    } else if (CLOSING_FENCE.test(line) && line.trim().startsWith(fence)) {
      fence = undefined;
    } else {
      addLine("", { text: line, marks: [] }, "codeblock");
    }
    // Checked after a line is added, so the text handed to clipDocument may exceed the limit by
    // the rest of that line.
    if (whole.text.length > maxChars) break;
  }
  return clipDocument(whole.text, whole.marks, maxChars);
}

export function readPlainText(source: string, maxChars: number): DocumentText {
  return clipDocument(withLineFeeds(source), [], maxChars);
}
