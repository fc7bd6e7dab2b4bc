import { type Ref, useRef, useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { focusedElement } from "@/platform/input/focus";
import type { ComposerInputHandle } from "./field/inputProps";

/** The input's handle, safe to use at any time: it does nothing once the composer is gone. */
export interface FieldControl extends ComposerInputHandle {
  /** For a control that is about to vanish: if it was reached by keys, the focus moves on to the field. */
  takeKeyboardFocus(): void;
}

/** The control keeps its identity, and takes the focus only while the composer is active. */
export function useFieldControl(active: boolean): [Ref<ComposerInputHandle>, FieldControl] {
  const input = useRef<ComposerInputHandle>(null);
  const hasFocus = useLatestCallback(() => input.current?.hasFocus() ?? false);
  const focus = useLatestCallback(() => {
    if (active && !hasFocus()) input.current?.focus();
  });
  const [control] = useState<FieldControl>(() => ({
    hasFocus,
    focus,
    blur: () => input.current?.blur(),
    commitComposition: () => input.current?.commitComposition(),
    replaceText: (text) => input.current?.replaceText(text),
    takeKeyboardFocus() {
      if (focusedElement()?.matches("button:focus-visible")) focus();
    },
  }));
  return [input, control];
}
