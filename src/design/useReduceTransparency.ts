import { useStore } from "@/lib/useStore";
import { reduceTransparency } from "@/platform/window";

/** Whether the system asks for opaque surfaces. All callers share one subscription. */
export function useReduceTransparency(): boolean {
  return useStore(reduceTransparency);
}
