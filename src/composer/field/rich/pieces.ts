import { css } from "@/design/css";
import type { Theme } from "@/design/theme/theme";
import { locateEdit, sliceMarks, type TextRange } from "@/domain";
import { themedMarkStyle } from "@/message/markStyle";
import { type ComposeAppearance, type ComposeRun, SYMBOL_OPACITY } from "../composeAppearance";

/** What one span shows. */
export interface Piece extends TextRange {
  /** The span's `style` attribute, as the browser writes it. */
  look: string;
}

export type LookOf = (run: Pick<ComposeRun, "types" | "hidden">) => string;

function styleOf({ types, hidden }: Parameters<LookOf>[0], { theme, highlightsMentions }: ComposeAppearance) {
  const { mentionFill, mentionText } = theme.colors;
  const highlight = highlightsMentions ? { fill: mentionFill, text: mentionText } : undefined;
  return css(themedMarkStyle(types, theme, highlight), hidden && { opacity: SYMBOL_OPACITY });
}

/** Gives the looks of an appearance's runs, working each out once for as long as the theme stays. */
export function createLooks(page: Document): (appearance: ComposeAppearance) => LookOf {
  const looks = new Map<string, string>();
  let theme: Theme | undefined;
  return (appearance) => {
    if (theme !== appearance.theme) looks.clear();
    theme = appearance.theme;
    return (run) => {
      const key = `${run.types} ${run.hidden} ${appearance.highlightsMentions}`;
      const look =
        looks.get(key) ?? Object.assign(page.createElement("span").style, styleOf(run, appearance)).cssText;
      looks.set(key, look);
      return look;
    };
  };
}

/** Neighbours that look alike become one piece, and empty ones go. */
export function joinPieces(pieces: readonly Piece[]): Piece[] {
  const joined: Piece[] = [];
  for (const piece of pieces) {
    const last = joined.at(-1);
    if (last?.look === piece.look) last.end = piece.end;
    else if (piece.end > piece.start) joined.push({ ...piece });
  }
  return joined;
}

/** A likely look for a changed text until the real one is drawn, so that few spans change twice. */
export function carryPieces(pieces: readonly Piece[], previous: string, next: string): Piece[] {
  const { start, removedEnd, insertedEnd } = locateEdit(previous, next);
  const head = sliceMarks(pieces, { start: 0, end: start });
  const tail = sliceMarks(pieces, { start: removedEnd, end: previous.length });
  return joinPieces([
    ...head,
    { start, end: insertedEnd, look: head.at(-1)?.look ?? "" },
    ...tail.map((piece) => ({ ...piece, start: piece.start + insertedEnd, end: piece.end + insertedEnd })),
  ]);
}
