import { useEffect, useState } from "react";
import { NO_CHANGE } from "@/design/motion/listChange";
import { type ListGlide, useListGlide } from "@/design/motion/useListGlide";
import { durations } from "@/design/timing";
import { systemTimers } from "@/platform/timers";

/** The list's glide, only while it lasts: rows that scrolling mounts later must not play it again. */
export function useFreshGlide(ids: readonly string[]): ListGlide {
  const glide = useListGlide(ids);
  const [ended, setEnded] = useState(glide);
  useEffect(() => systemTimers.after(durations.message, () => setEnded(glide)), [glide]);
  return glide === ended ? { ...glide, ...NO_CHANGE } : glide;
}
