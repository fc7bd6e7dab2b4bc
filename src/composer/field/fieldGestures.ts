import { INLINE_MARK_TYPES, TEXT_MARKS, type TextMarkType, type TextRange } from "@/domain";
import { listen, together } from "@/lib/listen";
import { shortcutKey } from "@/platform/input/textEditing";
import { keyboard } from "@/platform/keyboard/keyboard";
import type { ComposerField } from "./composerField";
import { isSameRange } from "./textChange";

interface FieldGestures {
  toggle(type: TextMarkType): void;
  submit(): void;
  requestTools(by: "tap" | "key"): void;
  /** Goes to the tools on screen. False if there are none. */
  enterTools(): boolean;
  /** True for the first press after a send, if nothing was typed in between. */
  takeJustSent(): boolean;
}

const isMenuKey = ({ key, shiftKey }: KeyboardEvent) => key === "ContextMenu" || (key === "F10" && shiftKey);

/** The field's shortcuts. The menu key and a second tap on the caret ask for its tools, and Shift+Tab goes to them. */
export function attachFieldGestures(
  element: HTMLElement,
  field: ComposerField,
  on: FieldGestures,
): () => void {
  let atPress: TextRange | null = null;
  return together(
    listen<KeyboardEvent>(element, "keydown", (event) => {
      const key = event.shiftKey ? null : shortcutKey(event);
      const type = INLINE_MARK_TYPES.find((each) => TEXT_MARKS[each].shortcut === key);
      if (type) on.toggle(type);
      else if (key === "enter") on.submit();
      else if (isMenuKey(event)) on.requestTools("key");
      // The tools go when the focus leaves for anything else, so the browser's own order never comes to them.
      // Tab alone still leads on to "Send" and "Save", which it would otherwise never reach while text is selected.
      else if (event.key !== "Tab" || !event.shiftKey || !on.enterTools()) return;
      event.preventDefault();
    }),
    listen(element, "pointerdown", () => {
      // A tap that brings the keyboard back asks for nothing more.
      // Nor does the first after a send: it may be the second half of a double tap on "Send".
      atPress =
        !on.takeJustSent() && field.hasFocus() && keyboard.isVisible() !== false ? field.selection() : null;
    }),
    listen(element, "click", () => {
      if (atPress && atPress.start === atPress.end && isSameRange(atPress, field.selection())) {
        on.requestTools("tap");
      }
    }),
  );
}
