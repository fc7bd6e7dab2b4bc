import { createAnimatedValue } from "@/design/animation/animatedValue";
import { settleSpring } from "@/design/timing";
import { clamp } from "@/lib/clamp";
import { attachPan, type Pan } from "@/platform/input/gestures";
import { reduceMotion } from "@/platform/window";

const START_DISTANCE = 10;
/** Pixels a second from which a short drag still turns the page. */
const FLICK_VELOCITY = 300;
/** How much of a drag beyond the first or last page is followed. */
const EDGE_GIVE = 0.25;
/** There a mouse selects text. */
const TEXT_PAGE = "[data-selects-text]";

interface PagingHost {
  count(): number;
  /** False while the picture is zoomed. */
  canPage(): boolean;
  /** Follows the nearest page during a drag. */
  onIndex(index: number): void;
}

/** Pages that follow a sideways drag. `position` counts in pages, so a change of width moves nothing. */
export function createPaging(start: number, host: PagingHost) {
  const position = createAnimatedValue(start);
  let index = start;
  let drag: { from: number; page: number; width: number } | null = null;

  function reach(wanted: number): void {
    const page = drag?.page ?? index;
    const next = Math.min(Math.max(wanted, page - 1, 0), page + 1, host.count() - 1);
    if (next === index) return;
    index = next;
    host.onIndex(next);
  }

  function follow({ dx }: Pan): void {
    if (!drag) return;
    const free = drag.from - dx / drag.width;
    const within = clamp(free, 0, host.count() - 1);
    position.set(within + (free - within) * EDGE_GIVE);
    reach(Math.round(within));
  }

  function settle(velocityX: number): void {
    if (!drag) return;
    if (Math.abs(velocityX) > FLICK_VELOCITY) reach((velocityX < 0 ? Math.ceil : Math.floor)(position.get()));
    const velocity = -velocityX / drag.width;
    drag = null;
    if (reduceMotion.getSnapshot()) position.set(index);
    else position.spring(index, { ...settleSpring, velocity, overshootClamping: true });
  }

  return {
    position,

    /** Jumps to a page chosen elsewhere. Under a finger the list has changed, and the drag goes on from there. */
    show(next: number): void {
      const by = next - index;
      if (by === 0) return;
      index = next;
      if (drag) drag = { ...drag, from: drag.from + by, page: drag.page + by };
      position.set(drag ? position.get() + by : next);
    },

    attach: (element: HTMLElement) =>
      attachPan(element, {
        axis: "x",
        startDistance: START_DISTANCE,
        accepts: ({ pointerType, target }) =>
          host.canPage() && !(target as Element).closest(pointerType === "mouse" ? TEXT_PAGE : "input"),
        onStart() {
          drag = { from: position.get(), page: index, width: Math.max(element.clientWidth, 1) };
        },
        onMove: follow,
        onEnd: ({ velocityX }) => settle(velocityX),
        onCancel: () => settle(0),
      }),
  };
}
