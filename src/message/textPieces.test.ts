/*
 * Checks how a text is cut into drawn pieces by its marks, links and mentions. Nearly all of it
 * goes through `drawn`, which writes the pieces as one string, so a wrong cut, a lost piece or a
 * doubled label shows in a single comparison. The test with link search turned off compares the
 * piece objects themselves.
 */
import { describe, expect, test } from "vitest";
import type { MentionView } from "@/repositories/client";
import { marksOf } from "@/testing/marks";
import { textPieces } from "./textPieces";

function mention(start: number, end: number, label: string, currentLabel: string | null = null): MentionView {
  return { start, end, label, currentLabel, targetMessageId: "target", conversationId: "c", available: true };
}

/** Links as [text](address), mentions as {text}, pieces apart by bars. */
function drawn(text: string, marks = "", mentions: MentionView[] = []): string {
  return textPieces(text, marksOf(marks), true, mentions)
    .map((piece) => {
      if (piece.link) return `[${piece.text}](${piece.link.url})`;
      return piece.mention ? `{${piece.text}}` : piece.text;
    })
    .join("|");
}

describe("links", () => {
  // Long enough to be drawn as a shortened label. The bold mark ends inside it and cuts it in two,
  // and only the piece at its start may draw the label.
  const long = "https://example.com/essays/2025/on-keeping-a-notebook";
  test.each([
    ["a text without any", "just words", "", "just words"],
    [
      "one across two runs",
      "example.com",
      "bold 0-7",
      "[example](https://example.com)|[.com](https://example.com)",
    ],
    ["the same one twice", "a.com a.com", "", "[a.com](https://a.com)| |[a.com](https://a.com)"],
    [
      "one that begins like another opens its own page",
      "https://a.example then https://a.example/x",
      "",
      "[https://a.example](https://a.example)| then |[https://a.example/x](https://a.example/x)",
    ],
    [
      "a long one is drawn once",
      `${long} ok`,
      "bold 0-10",
      `[example.com › … › on-keeping-a-notebook](${long})| ok`,
    ],
  ])("%s", (_, text, marks, expected) => {
    expect(drawn(text, marks)).toBe(expected);
  });

  test("none is looked for unless asked", () => {
    expect(textPieces("example.com", [], false, [])).toEqual([{ start: 0, text: "example.com", types: [] }]);
  });
});

describe("mentions", () => {
  test.each([
    ["with its at sign", "see @Plan now", "", mention(4, 9, "Plan"), "see |{@Plan}| now"],
    ["without it", "see Plan", "", mention(4, 8, "Plan"), "see |{@Plan}"],
    [
      "once across runs, by today's label",
      "@Plan!",
      "bold 0-3",
      mention(0, 5, "Plan", "Roadmap"),
      "{@Roadmap}|!",
    ],
    ["not after its words were edited", "@Plans", "", mention(0, 6, "Plan"), "@Plans"],
    [
      "without a second copy of an address in its label",
      "@Ideas for example.com",
      "",
      mention(0, 22, "Ideas for example.com"),
      "{@Ideas for example.com}",
    ],
  ])("are drawn %s", (_, text, marks, view, expected) => {
    expect(drawn(text, marks, [view])).toBe(expected);
  });
});
