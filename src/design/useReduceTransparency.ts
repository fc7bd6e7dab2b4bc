import { reduceTransparency } from "@/platform/window";
import { useStore } from "./useStore";

/** Whether the system asks for opaque surfaces. All callers share one subscription. */
export function useReduceTransparency(): boolean {
  return useStore(reduceTransparency);
}
