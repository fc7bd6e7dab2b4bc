import { useStore } from "@/lib/useStore";
import { reduceMotion } from "@/platform/window";

/**
 * Whether the system asks for less motion. Null stands for "not known yet", which most motion treats as
 * reduced; a browser answers at once, so its callers never wait for a second draw.
 */
export function useReduceMotion(): boolean | null {
  return useStore(reduceMotion);
}
