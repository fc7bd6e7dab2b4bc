import type { Theme } from "@/design/theme/theme";
import { parseTypedSyntax, type TextMark, type TextMarkType, type TextRange, toRuns } from "@/domain";
import { locateMentions } from "../mentions/chosenMentions";

/** How strongly the signs of typed syntax show. */
export const SYMBOL_OPACITY = 0.35;

export interface ComposeRun extends TextRange {
  types: readonly TextMarkType[];
  /** The run is markup of typed syntax, which sending removes. */
  hidden: boolean;
}

/** How a text looks in the field. Its base colour and size are the field element's own. */
export interface ComposeAppearance {
  text: string;
  /** Consecutive, covering the text; none for an empty one. */
  runs: readonly ComposeRun[];
  /** Highlights stand for chosen mentions, and take their colours. */
  highlightsMentions: boolean;
  theme: Theme;
}

/** Where the chosen mentions stand that a send would store. */
export const mentionRanges = (text: string, labels: readonly string[]): TextRange[] => [
  ...locateMentions(
    text,
    labels.map((label) => ({ label })),
  ).values(),
];

/** The look of a text with its marks, and with the signs of its typed syntax faint. Mentions show only while nothing is highlighted. */
export function composeAppearance(
  { text, marks, storedText }: { text: string; marks: readonly TextMark[]; storedText: string },
  mentionLabels: readonly string[],
  theme: Theme,
): ComposeAppearance {
  const syntax = parseTypedSyntax(text, marks, storedText);
  const written = [...marks, ...syntax.marks];
  const mentions = written.some(({ type }) => type === "highlight") ? [] : mentionRanges(text, mentionLabels);
  const shown = [...written, ...mentions.map((range): TextMark => ({ ...range, type: "highlight" }))];
  let end = 0;
  const runs = toRuns(text, shown, syntax.hidden).map((run) => {
    const start = end;
    end += run.text.length;
    return { start, end, types: run.types, hidden: run.hidden ?? false };
  });
  return { text, runs, highlightsMentions: mentions.length > 0, theme };
}
