import { locateEdit } from "@/domain";
import type { FieldSurface } from "./fieldSurface";

export function createPlainSurface(element: HTMLTextAreaElement): FieldSurface {
  return {
    kind: "plain",
    element,
    readText: () => element.value,
    readSelection: () => ({ start: element.selectionStart, end: element.selectionEnd }),
    writeText(text) {
      // Setting `value` would lose the scroll position.
      const { start, removedEnd, insertedEnd } = locateEdit(element.value, text);
      element.setRangeText(text.slice(start, insertedEnd), start, removedEnd);
    },
    removeStart: () => false,
    writeSelection: ({ start, end }) => element.setSelectionRange(start, end),
    revealCaret() {
      // A textarea doesn't expose where its caret is drawn, so it can only be scrolled to the end.
      if (element.selectionStart === element.value.length) element.scrollTop = element.scrollHeight;
    },
    draw() {},
  };
}
