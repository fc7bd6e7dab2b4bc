/*
 * Holds the two Markdown writers to exact strings and to what readers make of their output.
 * `marksToMarkdown` leaves signs in the text alone, so its random texts hold none that form
 * Markdown, and the app's own `readMarkdown` must give back text and marks. `marksToShownMarkdown`
 * escapes, so its random texts are built mostly of such signs, and markdown-it draws the result
 * through `drawnLines`, which rebuilds plain lines from the token stream. The tables pin single
 * decisions; the random rounds look for combinations that no table lists.
 */
import MarkdownIt from "markdown-it";
import { expect, test } from "vitest";
import { readMarkdown } from "@/media/documents/readers/markdown";
import { createRandom } from "@/testing/random";
import { marksToMarkdown, marksToShownMarkdown } from "./markdownText";
import { toRuns } from "./markRuns";
import type { TextMark, TextMarkType } from "./markTypes";

const mark = (type: TextMarkType, start: number, end: number) => ({ type, start, end });

// In "a b c", strike 2-5 reaches out of bold 0-3, so it closes at 3 and opens again before "c".
// Monospace 0-7 is cut at the bounds of bold 2-4, and its last piece holds a backtick, so only
// that piece gets a fence of two with blanks inside.
test.each<[string, string, TextMark[], { rich: true }?]>([
  ["***word***", "word", [mark("italic", 0, 4), mark("bold", 0, 4)]],
  ["==`word`==", "word", [mark("monospace", 0, 4), mark("highlight", 0, 4)]],
  ["~~**a** b *c*~~", "a b c", [mark("strike", 0, 5), mark("bold", 0, 1), mark("italic", 4, 5)]],
  ["**a ~~b~~** ~~c~~", "a b c", [mark("bold", 0, 3), mark("strike", 2, 5)]],
  ["`a` **`b`** `` c`d ``", "a b c`d", [mark("monospace", 0, 7), mark("bold", 2, 4)]],
  ["## a **b**", "a b", [mark("heading2", 0, 3), mark("bold", 2, 3)]],
  ["a **b**\n\n**c** d", "a b\n\nc d", [mark("bold", 2, 6)]],
  ["    a b\n> c", "a b\nc", [mark("codeblock", 0, 3), mark("bold", 2, 3), mark("quote", 4, 5)]],
  ["```\na b\n```\n> c", "a b\nc", [mark("codeblock", 0, 3), mark("quote", 4, 5)], { rich: true }],
  ["a **b**", "a b", [mark("underline", 0, 2), mark("bold", 1, 3)]],
  ["<u>a</u> **b**", "a b", [mark("underline", 0, 2), mark("bold", 1, 3)], { rich: true }],
])("writes %j", (markdown, text, marks, options) => {
  expect(marksToMarkdown(text, marks, options)).toBe(markdown);
});

test("marks over whole words come back from a reader, whatever blanks they hold and however they overlap", () => {
  const random = createRandom(1);
  for (let round = 0; round < 300; round++) {
    const text = Array.from({ length: 6 }, () => random.pick(["two ", "words, ", "a\n", "(b)  "])).join("");
    const wordStarts = [...text.matchAll(/\S+/g)].map(({ index }) => index);
    const marks = random.some<TextMarkType>(["bold", "strike", "highlight"], 3).map((type) => {
      // Both bounds are starts of words, so a mark ends with the blanks before the next word,
      // which the writer has to leave outside its signs.
      const [start = 0, end = 0] = random.some(wordStarts, 2).sort((a, b) => a - b);
      return mark(type, start, end);
    });
    // Pairs each letter with its types and skips white space, since a mark read back ends at its
    // last word and not after the blanks that followed.
    const looks = (marks: readonly TextMark[]) =>
      toRuns(text, marks).flatMap((run) =>
        [...run.text.replace(/\s/g, "")].map((letter) => [letter, run.types]),
      );
    const read = readMarkdown(marksToMarkdown(text, marks));
    expect(read.text).toBe(text);
    expect(looks(read.marks)).toEqual(looks(marks));
  }
});

/**
 * With HTML on, a tag left unescaped becomes an HTML token, which `drawnLines` doesn't draw, so
 * the missing words fail the test.
 */
const reader = new MarkdownIt({ html: true });

/** What a Markdown reader draws, line by line, with the numbers that it counts. */
function drawnLines(markdown: string): string[] {
  const lines: string[] = [];
  // A stack with the next number of each open list; 0 stands for a bullet list and stays 0.
  const counts: number[] = [];
  let marker = "";
  for (const token of reader.parse(markdown, {})) {
    if (/list_open/.test(token.type))
      counts.push(Number(token.attrGet("start") ?? (token.tag === "ol" ? 1 : 0)));
    if (/list_close/.test(token.type)) counts.pop();
    if (token.type === "list_item_open") {
      const count = counts.pop() as number;
      // Items that open within each other before any words add up, so "- - a" is drawn with both
      // markers.
      marker += `${count || ""}${token.markup} `;
      counts.push(count && count + 1);
    }
    if (token.type === "hr") lines.push("(rule)");
    if (token.type === "fence" || token.type === "code_block") lines.push(...token.content.split("\n"));
    if (token.type !== "inline") continue;
    // A soft break is drawn as a blank, so two lines of the text that lack a forced break between
    // them come out as one and fail.
    const words = (token.children ?? []).map(({ type, content }) =>
      type === "hardbreak" ? "\n" : type === "softbreak" ? " " : type === "html_inline" ? "" : content,
    );
    lines.push(...(marker + words.join("")).split("\n"));
    marker = "";
  }
  return lines.map((line) => line.trim().replace(/\s+/g, " ")).filter((line) => line !== "");
}

// After item 3 only a 4 would go on with the list, so "17." gets a backslash and an empty line
// before it. Bold 0-5 on "Note:so" ends at 4, because a colon between the mark's end and a letter
// is left outside.
test.each<[string, string, TextMark[]?]>([
  ["Buy:  \n- milk\n\nCall Anna", "Buy:\n- milk\nCall Anna"],
  ["1. a  \n2. b\n\nLater:  \n1. c", "1. a\n2. b\nLater:\n1. c"],
  ["3. Mai\n\n17\\. Mai", "3. Mai\n17. Mai"],
  ["~5 km, 4* (a_b_c) <3 AT&T #1 2 * 3 * 4", "~5 km, 4* (a_b_c) <3 AT&T #1 2 * 3 * 4"],
  ["5\\~6, 7\\~8", "5~6, 7~8"],
  ["\\~~~milk~~\\~", "~milk~", [mark("strike", 1, 5)]],
  ["**Note**:so", "Note:so", [mark("bold", 0, 5)]],
  ["> a  \n> b\n\nc  \nd", "a\nb\nc\nd", [mark("quote", 0, 1), mark("quote", 2, 3)]],
  ["a\n````\n```\n````\nb", "a\n```\nb", [mark("codeblock", 2, 5)]],
  ["```` ```js ````", "```js", [mark("monospace", 0, 5)]],
  ["<https://a.com/_b_> *c*", "https://a.com/_b_ c", [mark("italic", 18, 19)]],
])("writes %j for readers", (markdown, text, marks = []) => {
  expect(marksToShownMarkdown(text, marks)).toBe(markdown);
});

test("a reader draws the lines and words of a note, whatever signs they hold, and so does the app", () => {
  const random = createRandom(1);
  const pieces =
    "- ;1. ;2. ;17. ;01. ;# ;> ;+ ;    ;\t;~;~~;~~~;```;```python;`;*;**;_;__;==;---;===;***;a|b;--|--;<style>;<!--;<b>;&amp;\\;[x](y);[x]: y;milk;eggs;2*3*4;https://a.com/_x_/;(b); ; ; ;\n;\n;\n;\n\n".split(
      ";",
    );
  for (let round = 0; round < 1000; round++) {
    const text = Array.from({ length: 8 }, () => random.pick(pieces)).join("");
    const lines = text.split("\n").map((line) => line.trim().replace(/\s+/g, " "));
    const markdown = marksToShownMarkdown(text, []);
    // The rule at the end shows that nothing stays open: an unclosed fence or HTML block would
    // swallow it. The empty line keeps "---" from turning the last words into a heading.
    expect(drawnLines(`${markdown}\n\n---`)).toEqual([...lines.filter((line) => line !== ""), "(rule)"]);
    // Line starts with "* " count as "-" on both sides, so the bullet's sign may differ; without
    // blanks, only the order of the signs and letters is compared.
    const words = (text: string) => text.replace(/^\s*\*\s/gm, "-").replace(/\s/g, "");
    expect(words(readMarkdown(markdown).text)).toBe(words(text));
  }
});
