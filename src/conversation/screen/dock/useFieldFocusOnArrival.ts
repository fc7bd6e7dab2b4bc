import { useEffect, useEffectEvent } from "react";
import { hasMouse } from "@/platform/window";
import { onScreenFocused } from "@/shell/navigation/StackScreen";

/** With a mouse one types at once. On a phone the keyboard would cover what one came to read. */
export function useFieldFocusOnArrival(composerReady: boolean, atMessage: boolean, focusField: () => void) {
  const arrive = useEffectEvent(() => {
    if (!atMessage && hasMouse.getSnapshot()) focusField();
  });
  useEffect(() => (composerReady ? onScreenFocused(() => arrive()) : undefined), [composerReady]);
}
