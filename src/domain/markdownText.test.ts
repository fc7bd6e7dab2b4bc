import { expect, test } from "vitest";
import { readMarkdown } from "@/media/documents/readers/markdown";
import { createRandom } from "@/testing/random";
import { marksToMarkdown } from "./markdownText";
import { toRuns } from "./markRuns";
import type { TextMark, TextMarkType } from "./markTypes";

const mark = (type: TextMarkType, start: number, end: number) => ({ type, start, end });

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
      const [start = 0, end = 0] = random.some(wordStarts, 2).sort((a, b) => a - b);
      return mark(type, start, end);
    });
    const looks = (marks: readonly TextMark[]) =>
      toRuns(text, marks).flatMap((run) =>
        [...run.text.replace(/\s/g, "")].map((letter) => [letter, run.types]),
      );
    const read = readMarkdown(marksToMarkdown(text, marks));
    expect(read.text).toBe(text);
    expect(looks(read.marks)).toEqual(looks(marks));
  }
});
