import { useState } from "react";
import { type ListChange, listChange, NO_CHANGE } from "./listChange";

export interface ListGlide extends ListChange {
  /** Records a row's height; never causes a draw. */
  reportHeight(id: string, height: number): void;
}

function createGlideMemory() {
  const heights = new Map<string, number>();
  const reportHeight = (id: string, height: number) => {
    if (height > 0) heights.set(id, height);
  };
  const still: ListGlide = { ...NO_CHANGE, reportHeight };
  return {
    still,
    glideBetween(previous: readonly string[], next: readonly string[]): ListGlide {
      const change = listChange(previous, next, heights);
      return change === NO_CHANGE ? still : { ...change, reportHeight };
    },
  };
}

/** How the rows moved at the last change of `ids`, for their `GlideRow`s. The same record until the next glide. */
export function useListGlide(ids: readonly string[]): ListGlide {
  const [memory] = useState(createGlideMemory);
  const key = ids.join("\0");
  // State and not a ref: React may draw the same change twice, and the second draw would see no change.
  const [shown, setShown] = useState({ key, ids, glide: memory.still });
  if (key === shown.key) return shown.glide;
  const glide = memory.glideBetween(shown.ids, ids);
  setShown({ key, ids, glide });
  return glide;
}
