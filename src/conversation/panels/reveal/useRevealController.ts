import { useLayoutEffect, useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { createRevealController } from "./revealController";

export type RevealController = ReturnType<typeof useRevealController>;

/** The state of a screen's reveal, which closes when it stops being enabled. The operations keep their identity. */
export function useRevealController(enabled: boolean) {
  const isEnabled = useLatestCallback(() => enabled);
  const [controller] = useState(() => createRevealController(isEnabled));
  useLayoutEffect(() => {
    if (!enabled) controller.withdraw();
  }, [enabled, controller]);
  return { ...useStore(controller.state), ...controller.operations, enabled };
}
