import { type RefObject, useLayoutEffect } from "react";
import { flushSync } from "react-dom";
import { observeSize } from "@/platform/measure";

/** Reports the element's height at once and after every change. What that changes is drawn in the same frame. */
export function useHeightReport(
  ref: RefObject<HTMLElement | null>,
  report: ((height: number) => void) | undefined,
): void {
  useLayoutEffect(() => {
    const element = ref.current;
    if (!element || !report) return;
    report(element.offsetHeight);
    return observeSize(element, () => flushSync(() => report(element.offsetHeight)));
  }, [ref, report]);
}
