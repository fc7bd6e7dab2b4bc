import { useEffect } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { addBackHandler } from "@/platform/routing/back";

/** Consumes Back and Escape for as long as `enabled` holds. */
export function useBackHandler(enabled: boolean, onBack: () => void): void {
  const consume = useLatestCallback(() => {
    onBack();
    return true;
  });
  useEffect(() => (enabled ? addBackHandler(consume) : undefined), [enabled, consume]);
}
