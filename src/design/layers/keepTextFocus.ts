import type { MouseEvent } from "react";
import { focusedElement, isTextField } from "@/platform/input/focus";

/** For `onMouseDown`, which moves the focus also after a touch: a text field keeps it, and the soft keyboard stays. */
export function keepTextFocus(event: MouseEvent): void {
  if (isTextField(focusedElement()) && !isTextField(event.target as HTMLElement)) event.preventDefault();
}
