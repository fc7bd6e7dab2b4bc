import { type RefObject, useEffect, useState } from "react";
import { listen, together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { CLICK_FOLLOWS_WITHIN_MS, observePointer } from "@/platform/input/pointers";
import { systemTimers } from "@/platform/timers";

/** A finger that has moved so far doesn't press any more. */
const PRESS_SLOP = 10;

/**
 * The rows to draw. While one is pressed, they stay those that it stands among: the click goes to what lies under the
 * finger when it leaves.
 */
export function usePressedRows<Rows extends object>(list: RefObject<HTMLElement | null>, rows: Rows): Rows {
  const [held, setHeld] = useState<Rows | null>(null);
  const drawn = held ?? rows;
  const hold = useLatestCallback(() => setHeld(drawn));
  useEffect(() => {
    if (!list.current) return;
    let cancelRelease = () => {};
    const release = () => setHeld(null);
    function releaseWithin(time: number) {
      cancelRelease();
      cancelRelease = systemTimers.after(time, release);
    }
    const stop = observePointer(list.current, (down) => {
      cancelRelease();
      hold();
      return {
        onMove({ clientX, clientY }) {
          if (Math.hypot(clientX - down.clientX, clientY - down.clientY) > PRESS_SLOP) release();
        },
        onUp: () => releaseWithin(CLICK_FOLLOWS_WITHIN_MS),
        onCancel: release,
      };
    });
    // Not at once: the click is still on its way to the row, which would be another by then.
    const stopClicks = listen(list.current, "click", () => releaseWithin(0));
    return together(stop, stopClicks, () => cancelRelease());
  }, [list, hold]);
  return drawn;
}
