import { useEffect, useState } from "react";
import { onKeyboardSettled } from "@/design/panes/useKeyboardHeight";

/** False at first, then whether the keyboard last finished appearing rather than disappearing. */
export function useKeyboardVisible(): boolean {
  const [visible, setVisible] = useState(false);
  useEffect(() => onKeyboardSettled((_, shown) => setVisible(shown)), []);
  return visible;
}
