import { listen, together } from "@/lib/listen";
import { focusedElement, isTextField } from "./focus";

let plainTextEditing: boolean | undefined;

/** Whether an element can be made editable without letting the browser's own rich text in. */
export function supportsPlainTextEditing(): boolean {
  if (plainTextEditing === undefined) {
    const probe = document.createElement("div");
    probe.setAttribute("contenteditable", "plaintext-only");
    plainTextEditing = probe.contentEditable === "plaintext-only";
  }
  return plainTextEditing;
}

/** The key belongs to the input method. Safari ends the composition first, and only the key code shows it. */
export const isCompositionKey = (event: KeyboardEvent): boolean => event.isComposing || event.keyCode === 229;

/** The lower-case key pressed with Ctrl or Cmd, else null. On a layout without Latin letters its place counts. */
export function shortcutKey(event: KeyboardEvent): string | null {
  // AltGr, which types characters, reports itself as Ctrl with Alt.
  if (!(event.ctrlKey || event.metaKey) || event.altKey || isCompositionKey(event)) return null;
  const key = /^[ -~]+$/.test(event.key) ? event.key : event.code.replace("Key", "");
  return key.toLowerCase();
}

/** The key writes something, be it half an accent. AltGr, which writes characters, reports itself as Ctrl with Alt. */
function isWritingKey(event: KeyboardEvent): boolean {
  const isCommand = event.ctrlKey || event.metaKey || event.altKey;
  if (isCommand && !event.getModifierState("AltGraph")) return false;
  return isCompositionKey(event) || event.key === "Dead" || [...event.key].length === 1;
}

const isPasteKey = (event: KeyboardEvent) =>
  shortcutKey(event) === "v" || (event.shiftKey && event.key === "Insert");

/**
 * For an element that got the focus though nobody went there: what is typed or pasted then is meant for a text field,
 * which `focusField` focuses before the text arrives. Without such a field it goes nowhere. Ends with the focus.
 */
export function passTypingOn(element: HTMLElement, focusField: () => void): void {
  const pass = (event: KeyboardEvent) => {
    if (!isWritingKey(event) && !isPasteKey(event)) return;
    event.stopPropagation();
    focusField();
    if (!isTextField(focusedElement())) event.preventDefault();
  };
  const stop = together(
    listen(element, "keydown", pass, { capture: true }),
    listen(element, "blur", () => stop()),
  );
}
