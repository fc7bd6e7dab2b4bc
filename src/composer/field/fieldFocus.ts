import type { TextRange } from "@/domain";
import { createSignal, listen, together } from "@/lib/listen";
import { isInTextTools } from "../textTools/toolsFocus";
import type { FieldSurface } from "./fieldSurface";

/** A field's focus, and its selection, which is kept for it while the focus is away. */
export function createFieldFocus(surface: FieldSurface) {
  const { element } = surface;
  const page = element.ownerDocument;
  const focusChanges = createSignal<boolean>();
  const selectionChanges = createSignal();
  const hasCaret = () => page.activeElement === element;
  let focused = hasCaret();
  let kept: TextRange = { start: 0, end: 0 };
  let refocusing = false;
  let pressed = false;

  function selection(): TextRange {
    if (hasCaret()) kept = surface.readSelection() ?? kept;
    return kept;
  }

  function select(range: TextRange) {
    kept = range;
    if (hasCaret()) surface.writeSelection(range);
  }

  function moveTo(target: EventTarget | null) {
    const holds = target === element || (focused && isInTextTools(target));
    if (holds === focused) return;
    focused = holds;
    focusChanges.emit(holds);
  }

  /** Blurs and focuses the field without a report: only that ends a composition, or makes a phone read `inputmode`. */
  function refocus() {
    const range = selection();
    refocusing = true;
    element.blur();
    element.focus({ preventScroll: true });
    refocusing = false;
    select(range);
  }

  const stop = together(
    listen(element, ["pointerdown", "click"], (event) => {
      pressed = event.type === "pointerdown";
    }),
    listen(page, "focusin", ({ target }) => {
      if (refocusing) return;
      // A press or a drop places the caret itself; otherwise a browser starts over at the beginning.
      if (target === element && !pressed && !surface.readSelection()?.end) surface.writeSelection(kept);
      moveTo(target);
    }),
    listen<FocusEvent>(page, "focusout", ({ target, relatedTarget }) => {
      if (refocusing) return;
      if (target === element) {
        kept = surface.readSelection() ?? kept;
        pressed = false;
      }
      moveTo(relatedTarget);
    }),
    listen(page, "selectionchange", () => {
      if (hasCaret()) selectionChanges.emit();
    }),
  );

  return {
    hasCaret,
    refocus,
    stop,
    selection,
    select,
    hasFocus: () => focused,
    onSelection: selectionChanges.subscribe,
    onFocusChange: focusChanges.subscribe,
    take() {
      if (hasCaret()) return;
      pressed = false;
      const range = kept;
      element.focus({ preventScroll: true });
      if (!hasCaret()) return;
      // A page in the background gets no focus events.
      select(range);
      surface.revealCaret();
      moveTo(element);
    },
    blur() {
      const hadCaret = hasCaret();
      element.blur();
      // While the selection stays in an editable element, Safari goes on typing into it.
      if (hadCaret && surface.kind === "rich") page.getSelection()?.removeAllRanges();
      moveTo(null);
    },
  };
}
