/*
 * Turns drags, wheel steps and arrow keys into changes of the shown month, and moves one animated
 * number by which the pages are placed. The calendar's state changes at once and `position`
 * follows it, so the two differ while pages slide. Drags, the wheel and keys all end in `turn`;
 * jumpTo goes to a month without sliding.
 */
import { useEffect, useRef } from "react";
import { useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { durations, easeOut } from "@/design/timing";
import { useReduceMotion } from "@/design/useReduceMotion";
import { type LocalDay, shiftMonth } from "@/domain";
import { clamp } from "@/lib/clamp";
import { listen, together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { focusedElement } from "@/platform/input/focus";
import { attachPan } from "@/platform/input/gestures";
import { attachWheelSteps } from "@/platform/input/wheelSteps";
import { pageTurn, pageTurnOfKey } from "../paging";
import { type createCalendar, monthNumber } from "./calendar";

/** Turns the months by a drag, the wheel and the arrow keys. Pages stand at their month's number, so none is ever moved back to the middle. */
export function useMonthPager(calendar: ReturnType<typeof createCalendar>) {
  const pager = useRef<HTMLDivElement>(null);
  const position = useAnimatedValue(monthNumber(calendar.state.getSnapshot().month));
  const duration = useReduceMotion() ? 0 : durations.arrival;

  // With 0 months it only slides the page back after a short or cancelled drag, and leaves the
  // selected day as it was.
  const turn = useLatestCallback((months: number) => {
    const month = shiftMonth(calendar.state.getSnapshot().month, months);
    if (months !== 0) {
      // The page that leaves becomes inert.
      if (pager.current?.contains(focusedElement())) pager.current.focus({ preventScroll: true });
      calendar.showMonth(month);
    }
    const target = monthNumber(month);
    // Only the neighbours of the shown month are rendered, so quick turns must not leave the
    // position further than one page behind. With a target of 24314, a position of 24312.2 becomes
    // 24313.
    position.set(clamp(position.get(), target - 1, target + 1));
    position.timing(target, { duration, easing: easeOut });
  });

  useEffect(() => {
    const element = pager.current;
    if (!element) return;
    let origin = 0;
    let width = 1;
    return together(
      attachPan(element, {
        axis: "x",
        startDistance: 10,
        onStart() {
          // A lookup that finished during the drag would open a conversation under the finger.
          calendar.dropLookup();
          position.stop();
          // A drag may catch pages that are still sliding, so it starts from where they stand and
          // not from a whole month.
          origin = position.get();
          width = element.offsetWidth;
        },
        onMove({ dx }) {
          const shown = monthNumber(calendar.state.getSnapshot().month);
          // With a width of 400, a drag of -100 from 24312 gives 24312.25, a quarter of the way to
          // the next month. A longer drag stops at the neighbour.
          position.set(clamp(origin - dx / width, shown - 1, shown + 1));
        },
        onEnd: ({ dx, velocityX }) => turn(pageTurn(dx, velocityX, width)),
        onCancel: () => turn(0),
      }),
      attachWheelSteps(element, turn),
      // Wherever the focus is, for the calendar has the screen; but not from the picker above it.
      listen<KeyboardEvent>(element.ownerDocument, "keydown", (event) => {
        const months = pageTurnOfKey(event);
        if (months !== 0 && !element.closest("[inert]")) turn(months);
      }),
    );
  }, [calendar, position, turn]);

  // Takes any day of the month, since both calls leave the day's number aside.
  function jumpTo(day: LocalDay): void {
    calendar.showMonth(day);
    position.set(monthNumber(day));
  }

  return { pager, position, jumpTo };
}
