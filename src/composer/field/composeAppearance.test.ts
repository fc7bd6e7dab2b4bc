/*
 * Checks how text, stored marks, typed syntax and mention labels combine into the runs that a
 * field draws. Marks and runs are written as short strings, so that a failing case reads as a
 * plain difference.
 */
import { expect, it } from "vitest";
import { lightTheme } from "@/design/theme/theme";
import { marksOf } from "@/testing/marks";
import { composeAppearance } from "./composeAppearance";

// In "_a_ *b*" the stored "_a_" stays literal, so 0-4 is one plain run and only the signs around
// "b" are hidden.
it.each([
  { text: "", marks: "", labels: [], runs: "" },
  {
    text: "a *b*",
    marks: "underline 0-1",
    labels: [],
    runs: "0-1 underline|1-2|2-3 hidden|3-4 bold|4-5 hidden",
  },
  { text: "*b*", marks: "monospace 0-3", labels: [], runs: "0-3 monospace" },
  { text: "_a_ *b*", storedText: "_a_", marks: "", labels: [], runs: "0-4|4-5 hidden|5-6 bold|6-7 hidden" },
  { text: "@a @b", marks: "", labels: ["x", "b", "a"], runs: "0-3|3-5 highlight", mentions: true },
  { text: "@a @b", marks: "highlight 2-3", labels: ["a"], runs: "0-2|2-3 highlight|3-5" },
])(
  "draws $text with $marks and the mentions $labels",
  ({ text, marks, labels, runs, mentions = false, storedText = "" }) => {
    const appearance = composeAppearance({ text, marks: marksOf(marks), storedText }, labels, lightTheme);
    const described = appearance.runs.map(({ start, end, types, hidden }) =>
      [`${start}-${end}`, ...types, ...(hidden ? ["hidden"] : [])].join(" "),
    );
    expect([described.join("|"), appearance.highlightsMentions]).toEqual([runs, mentions]);
  },
);
