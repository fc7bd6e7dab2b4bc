import { useState } from "react";
import { createKeyboardHold, type KeyboardHold } from "./keyboardHold";

/** One hold for the component's life. Give it to the screen's `KeyboardSpacer`. */
export function useKeyboardHold(): KeyboardHold {
  const [hold] = useState(() => createKeyboardHold());
  return hold;
}
