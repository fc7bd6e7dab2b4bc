import { systemVersion } from "../systemVersion";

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

/** On Apple's systems the Alt key is Option, which writes characters as AltGr does elsewhere. */
export const optionWrites = (): boolean => systemVersion().includes("Mac OS X");

/** Empties a field as a key does, so that the browser's undo brings its text back. Takes the focus. */
export function deleteByHand(field: HTMLInputElement | HTMLTextAreaElement | null): void {
  if (!field) return;
  field.focus({ preventScroll: true });
  field.select();
  document.execCommand("delete");
}
