import type { TextRange } from "@/domain";
import { drawsWhileComposing } from "../fieldChoice";
import type { FieldSurface } from "../fieldSurface";
import { carryPieces, createLooks, joinPieces } from "./pieces";
import { createRichReader, isText, pointAt } from "./richText";
import { type Drawing, drawAround, drawSpans } from "./spans";

/** No browser exposes the range of a composition, so this covers every match of its text at the caret. */
function composedRange(text: string, composed: string, caret: number): TextRange | null {
  const start = text.indexOf(composed, caret - composed.length);
  if (composed === "" || start === -1 || start > caret) return null;
  return { start, end: text.lastIndexOf(composed, caret) + composed.length };
}

/** The surface of an element that is `contenteditable="plaintext-only"`. The browser types; we restyle. */
export function createRichSurface(element: HTMLElement): FieldSurface {
  const page = element.ownerDocument;
  const read = createRichReader(element);
  const looksOf = createLooks(page);
  const followsComposition = drawsWhileComposing();
  let drawn: Drawing = { text: "", pieces: [], closingLook: "" };

  function select(anchorOffset: number, focusOffset: number) {
    const anchor = pointAt(element, anchorOffset);
    const focus = pointAt(element, focusOffset);
    page.getSelection()?.setBaseAndExtent(anchor.node, anchor.offset, focus.node, focus.offset);
  }

  function caretBox(): DOMRect | undefined {
    const [, caret] = read().offsets;
    if (caret === undefined) return undefined;
    const from = pointAt(element, caret);
    if (!isText(from.node)) return element.lastElementChild?.getBoundingClientRect();
    // A caret on an empty line has no box of its own, but the line feed after it has.
    const to = caret < drawn.text.length ? pointAt(element, caret + 1) : from;
    const range = page.createRange();
    range.setStart(from.node, from.offset);
    range.setEnd(to.node, to.offset);
    return [...range.getClientRects()].at(-1);
  }

  return {
    kind: "rich",
    element,
    readText: () => read().text,
    readSelection() {
      const { offsets } = read();
      return offsets.length > 0 ? { start: Math.min(...offsets), end: Math.max(...offsets) } : null;
    },
    writeText(text) {
      drawn = { ...drawn, text, pieces: carryPieces(drawn.pieces, drawn.text, text) };
      drawSpans(element, drawn);
    },
    removeStart(length, composed) {
      const { text, offsets } = read();
      const start = composedRange(text, composed, offsets[1] ?? 0)?.start ?? 0;
      // A phone's keyboard may go on with the last word, and then that is composed too.
      if (!followsComposition || start < length) return false;
      const end = pointAt(element, length);
      const range = page.createRange();
      range.setStart(element, 0);
      range.setEnd(end.node, end.offset);
      range.deleteContents();
      return true;
    },
    writeSelection: ({ start, end }) => select(start, end),
    revealCaret() {
      const caret = element.scrollHeight > element.clientHeight && caretBox();
      if (!caret) return;
      const { top, bottom } = element.getBoundingClientRect();
      const margin = Math.min(caret.height, bottom - top - caret.height) / 2;
      element.scrollTop +=
        Math.max(0, caret.bottom + margin - bottom) + Math.min(0, caret.top - margin - top);
    },
    draw(appearance, pendingTypes, composed) {
      const { text, offsets } = read();
      if (text !== appearance.text) return;
      const lookOf = looksOf(appearance);
      drawn = {
        text,
        pieces: joinPieces(
          appearance.runs.map((run) => ({ start: run.start, end: run.end, look: lookOf(run) })),
        ),
        closingLook: lookOf({ types: pendingTypes, hidden: false }),
      };
      const [anchor, focus] = offsets;
      const selected = anchor !== undefined && focus !== undefined && page.activeElement === element;
      if (composed === null) {
        // Chromium keeps a stale caret after a script's change, even where the selection reads the same.
        if (drawSpans(element, drawn) && selected) select(anchor, focus);
      } else if (selected && followsComposition) {
        const node = page.getSelection()?.focusNode;
        const range = composedRange(text, composed, focus);
        if (range && isText(node)) drawAround(element, drawn, node, range);
      }
    },
  };
}
