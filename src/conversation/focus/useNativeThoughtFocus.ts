import { useId, useRef, useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";

export interface NativeFocusController {
  /** A new one for every activation, so that the surface's late events are dropped. */
  contextId: string;
  open: boolean;
  /** True until the surface has closed. */
  visible: boolean;
  /** The person has closed the focus on the surface. */
  dismiss(): void;
  /** The surface has come to rest, closed. */
  closed(): void;
}

/** Keeps the native focus surface in step with the screen's focus layer. */
export function useNativeThoughtFocus(
  active: boolean,
  enabled: boolean,
  onDismiss: () => void,
): NativeFocusController {
  const instanceId = useId();
  const [held, setHeld] = useState({ active, visible: active, generation: 0, closing: false });
  if (enabled && held.active !== active) {
    setHeld(
      active
        ? { active, visible: true, generation: held.generation + 1, closing: false }
        : { ...held, active },
    );
  }
  const contextId = `${instanceId}:${held.generation}`;
  const open = active && !held.closing;

  const dismissing = useRef<string | null>(null);
  const dismiss = useLatestCallback(() => {
    if (!enabled || !active || dismissing.current === contextId) return;
    dismissing.current = contextId;
    setHeld((state) => ({ ...state, closing: true }));
    onDismiss();
  });
  // Where dismissing has led back to another focus, the layer is still active and opens again.
  const closed = useLatestCallback(() => {
    if (!enabled || open) return;
    dismissing.current = null;
    setHeld((state) => ({ ...state, visible: state.active, closing: false }));
  });

  return { contextId, open, visible: enabled && (active || held.visible), dismiss, closed };
}
