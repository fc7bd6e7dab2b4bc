import { topElement } from "@/design/layers/layerStack";
import { listen } from "@/lib/listen";
import { focusedElement, isTextField } from "@/platform/input/focus";
import { isCompositionKey, optionWrites, shortcutKey } from "@/platform/input/textEditing";
import { keysLead } from "@/platform/input/whoLeads";
import { frameElement } from "@/platform/window";

/** The keys that write, but also do something to what has the focus. */
const ACTING_KEY = /^( |Enter|Backspace|Delete)$/;

function isMeantForField(event: KeyboardEvent): boolean {
  const { key } = event;
  if (ACTING_KEY.test(key)) return !keysLead() || !focusedElement();
  if (shortcutKey(event) === "v" || (event.shiftKey && key === "Insert")) return true;
  // AltGr, which writes characters, reports itself as Ctrl with Alt.
  const isCommand = event.ctrlKey || event.metaKey || (event.altKey && !optionWrites());
  if (isCommand && !event.getModifierState("AltGraph")) return false;
  return isCompositionKey(event) || key === "Dead" || [...key].length === 1;
}

/**
 * What is typed or pasted while no text field has the focus, and no layer lies on top, goes into this one, which
 * `focus` focuses before the text arrives. Returns a function that ends it.
 */
export function takeTypedElsewhere(field: HTMLElement, focus: () => void): () => void {
  const take = (event: KeyboardEvent) => {
    if (isTextField(focusedElement()) || topElement() !== frameElement() || !isMeantForField(event)) return;
    focus();
    if (focusedElement() !== field) return;
    // What had the focus would act on the key too. The field's own shortcuts are still to hear of it.
    event.stopPropagation();
    if (!field.dispatchEvent(new KeyboardEvent(event.type, event))) event.preventDefault();
  };
  return listen(field.ownerDocument, "keydown", take, { capture: true });
}
