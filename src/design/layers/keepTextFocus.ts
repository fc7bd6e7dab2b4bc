import type { MouseEvent } from "react";
import { focusedElement, isTextField } from "@/platform/focus";

/** For `onMouseDown`: a press on the element leaves a text field its focus, and so the soft keyboard up. */
export function keepTextFocus(event: MouseEvent): void {
  if (isTextField(focusedElement()) && !isTextField(event.target as HTMLElement)) event.preventDefault();
}
