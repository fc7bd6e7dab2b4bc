import { useStore } from "@/lib/useStore";
import { reduceMotion } from "@/platform/window";

/** Whether the system asks for less motion. */
export function useReduceMotion(): boolean {
  return useStore(reduceMotion);
}
