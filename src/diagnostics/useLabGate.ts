import { useSyncExternalStore } from "react";
import { subscribeDiagnosticsAccess } from "./access";
import { canAccessNativeBaselineLabs } from "./labGate";

/** The gate's answer, asked anew at every draw. */
export function useLabGate(): boolean {
  return useSyncExternalStore(subscribeDiagnosticsAccess, canAccessNativeBaselineLabs);
}
