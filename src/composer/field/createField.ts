import type { TextRange } from "@/domain";
import { createSignal, listen, together } from "@/lib/listen";
import { shortcutKey } from "@/platform/input/textEditing";
import type { ComposerField, FieldChange, FieldKind, HistoryDirection } from "./composerField";
import { createFieldFocus } from "./fieldFocus";
import { createPlainSurface } from "./plainSurface";
import { createRichSurface } from "./rich/richSurface";
import { caretAt, replaceRange, withLineFeeds } from "./textChange";

function historyKey(event: KeyboardEvent): HistoryDirection | null {
  const key = shortcutKey(event);
  if (key === "z") return event.shiftKey ? "redo" : "undo";
  return key === "y" && event.ctrlKey ? "redo" : null;
}

function causeOf(inputType: string): FieldChange["cause"] {
  if (inputType === "insertText") return "typing";
  if (inputType === "deleteByDrag") return "leaving";
  if (inputType === "insertFromDrop") return "arriving";
  return inputType.startsWith("deleteContent") ? "deleting" : "other";
}

/** The text of an insertion that breaks a line, which a browser would build from nodes of its own. */
function brokenText({ inputType, data }: InputEvent): string | null {
  if (inputType === "insertLineBreak" || inputType === "insertParagraph") return "\n";
  return inputType === "insertText" && data && /[\r\n]/.test(data) ? data : null;
}

/** Makes a field of a `textarea` ("plain"), or of an element that is `contenteditable="plaintext-only"`. */
export function createField(element: HTMLElement, kind: FieldKind): ComposerField {
  const surface =
    kind === "rich" ? createRichSurface(element) : createPlainSurface(element as HTMLTextAreaElement);
  const focus = createFieldFocus(surface);
  const changes = createSignal<FieldChange>();
  const historyRequests = createSignal<HistoryDirection>();
  let selectionBefore = focus.selection();
  /** The text of the running composition, or null. */
  let composed: string | null = null;
  /** The field as we left it after ending a composition ourselves, until the person goes on. */
  let ended: { text: string; selection: TextRange } | null = null;
  let ending = false;
  /** Dragged words have left their place, and are about to arrive at another one. */
  let dragging = false;

  function remember() {
    if (ended) ended = { text: surface.readText(), selection: focus.selection() };
  }

  function report(cause: FieldChange["cause"]) {
    changes.emit({ text: surface.readText(), composing: composed !== null, selectionBefore, cause });
    remember();
  }

  function endComposition(): boolean {
    if (composed === null) return false;
    ending = true;
    if (focus.hasCaret()) focus.refocus();
    ending = false;
    composed = null;
    ended = { text: surface.readText(), selection: focus.selection() };
    return true;
  }

  function commitComposition() {
    if (endComposition()) report("other");
  }

  function revealCaret() {
    if (focus.hasCaret()) surface.revealCaret();
  }

  function write(text: string, selection: TextRange) {
    endComposition();
    surface.writeText(text);
    focus.select(selection);
    revealCaret();
    remember();
  }

  function insert(text: string, cause: FieldChange["cause"] = "other") {
    commitComposition();
    selectionBefore = focus.selection();
    const next = replaceRange(surface.readText(), selectionBefore, withLineFeeds(text));
    write(next.text, caretAt(next.caret));
    report(cause);
    surface.revealCaret();
  }

  function reportDragged() {
    if (dragging) report("leaving");
    dragging = false;
  }

  function beforeInput(event: InputEvent) {
    if (event.inputType === "insertFromDrop" && dragging) {
      event.preventDefault();
      const place = focus.selection();
      reportDragged();
      focus.select(place);
      return insert(event.data ?? event.dataTransfer?.getData("text/plain") ?? "", "arriving");
    }
    if (event.inputType.startsWith("history")) {
      // The browser's history is shared by all fields of the page, and knows nothing of a script's changes.
      event.preventDefault();
      if (focus.hasCaret()) historyRequests.emit(event.inputType === "historyUndo" ? "undo" : "redo");
      return;
    }
    if (composed === null) selectionBefore = focus.selection();
    const broken = kind === "rich" && event.cancelable ? brokenText(event) : null;
    if (broken === null) return;
    event.preventDefault();
    insert(broken);
  }

  function afterInput({ inputType = "" }: InputEvent) {
    if (ending) return;
    // Drawn anew now, the field would lose the place where the browser is to put the words.
    if (kind === "rich" && inputType === "deleteByDrag") {
      dragging = true;
      return;
    }
    // A phone's keyboard may still insert the word whose composition we ended, even if the field was emptied.
    if (ended && inputType.includes("Composition")) write(ended.text, ended.selection);
    else report(composed === null ? causeOf(inputType) : "other");
    // Safari has looked for the caret before an empty last line was drawn.
    if (inputType === "insertFromPaste") revealCaret();
  }

  /** Firefox would take the closing `<br>` for one more line break. */
  function copySelection(event: ClipboardEvent) {
    const { start, end } = focus.selection();
    if (kind === "plain" || start === end || !event.clipboardData) return;
    event.preventDefault();
    event.clipboardData.setData("text/plain", surface.readText().slice(start, end));
    if (event.type === "cut") insert("");
  }

  const stop = together(
    listen(element, ["copy", "cut"], copySelection),
    focus.stop,
    listen(element, "beforeinput", beforeInput),
    listen(element, "input", afterInput),
    // A press close beside the field drags its words too, but takes the focus, and the browser would only copy them.
    listen(element, "dragstart", focus.take),
    listen(element, "dragend", reportDragged),
    listen(element, ["compositionstart", "keydown", "pointerdown"], () => {
      ended = null;
    }),
    listen(element, "compositionstart", () => {
      selectionBefore = focus.selection();
      composed = "";
    }),
    listen<CompositionEvent>(element, "compositionupdate", ({ data }) => {
      // A phone's keyboard may resume an existing word without a "compositionstart".
      if (!ending && !ended) composed = data;
    }),
    listen(element, "compositionend", () => {
      if (ending || composed === null) return;
      composed = null;
      report("other");
    }),
    // With nothing in its own history a browser sends no "historyUndo", and never a "historyRedo" after ours.
    listen<KeyboardEvent>(element, "keydown", (event) => {
      const direction = historyKey(event);
      if (!direction) return;
      event.preventDefault();
      historyRequests.emit(direction);
    }),
    listen<ClipboardEvent>(element, "paste", (event) => {
      if (kind === "plain" || event.defaultPrevented) return;
      const text = event.clipboardData?.getData("text/plain");
      // A phone offers to undo only what the browser has put in. For a made-up event it puts in nothing, and Firefox
      // keeps carriage returns.
      if (text && event.isTrusted && !text.includes("\r")) return commitComposition();
      event.preventDefault();
      if (text) insert(text);
    }),
  );

  return {
    kind,
    text: surface.readText,
    selection: focus.selection,
    write,
    removeStart: (length) => composed !== null && surface.removeStart(length, composed),
    select: focus.select,
    revealCaret,
    focus(options) {
      const before = element.inputMode;
      if (options) element.inputMode = options.keyboard ? "" : "none";
      if (!focus.hasCaret()) return focus.take();
      if (element.inputMode === before) return;
      commitComposition();
      focus.refocus();
    },
    blur: focus.blur,
    hasFocus: focus.hasFocus,
    composing: () => composed !== null,
    commitComposition,
    draw: (appearance, pendingTypes) => surface.draw(appearance, pendingTypes, composed),
    onChange: changes.subscribe,
    onSelection: focus.onSelection,
    onFocusChange: focus.onFocusChange,
    onHistory: historyRequests.subscribe,
    dispose: stop,
  };
}
