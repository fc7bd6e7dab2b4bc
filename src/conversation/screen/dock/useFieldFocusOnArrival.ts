import { useEffect, useEffectEvent, useState } from "react";
import { keysLead, typesAtOnce } from "@/platform/input/whoLeads";
import { isFieldAwaited } from "@/platform/keyboard/waitingField";
import { onScreenFocused } from "@/shell/navigation/StackScreen";

/**
 * Gives the focus to the field where one types at once. Whoever comes to a message by keys, or by ear, is led to that
 * instead.
 */
export function useFieldFocusOnArrival(composerReady: boolean, atMessage: boolean, focusField: () => void) {
  const [cameByKeys] = useState(keysLead);
  const arrive = useEffectEvent(() => {
    if (isFieldAwaited() || (typesAtOnce() && !(atMessage && cameByKeys))) focusField();
  });
  useEffect(() => {
    if (composerReady) return isFieldAwaited() ? arrive() : onScreenFocused(() => arrive());
  }, [composerReady]);
}
