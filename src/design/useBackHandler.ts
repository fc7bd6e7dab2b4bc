import { useEffect } from "react";
import { addBackHandler } from "@/platform/back";
import { useLatestCallback } from "./useLatestCallback";

/** Consumes Back and Escape for as long as `enabled` holds. */
export function useBackHandler(enabled: boolean, onBack: () => void): void {
  const consume = useLatestCallback(() => {
    onBack();
    return true;
  });
  useEffect(() => (enabled ? addBackHandler(consume) : undefined), [enabled, consume]);
}
