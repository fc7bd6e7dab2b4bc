import { focusedElement, isTextField } from "@/platform/input/focus";

/** Moves the focus for keys and screen readers. A text field keeps it, or the soft keyboard would drop. */
export function focusUnlessTyping(element: HTMLElement | null | undefined): void {
  if (!isTextField(focusedElement())) element?.focus({ preventScroll: true });
}
