import { useEffect } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { addBackHandler, type BackOwner } from "@/platform/routing/back";

/** Consumes Back and Escape for as long as `enabled` holds. */
export function useBackHandler(enabled: boolean, onBack: () => void, owner?: BackOwner): void {
  const consume = useLatestCallback(() => {
    onBack();
    return true;
  });
  useEffect(() => (enabled ? addBackHandler(consume, owner) : undefined), [enabled, consume, owner]);
}
