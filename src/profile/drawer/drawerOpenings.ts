import { createStore } from "@/lib/store";
import { useStore } from "@/lib/useStore";

const openings = createStore(0);

export const bumpDrawerOpenings = () => openings.set(openings.getSnapshot() + 1);

/** How often the drawer has opened in this run: a key for what happens anew at each opening. */
export function useDrawerOpenings(): number {
  return useStore(openings);
}
