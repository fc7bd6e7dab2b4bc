import { type RefObject, useLayoutEffect, useState } from "react";
import { observeSize } from "@/platform/measure";

/**
 * The element's height, known before its first paint and followed from then on; null until it is laid out.
 * A new `contentKey` measures before the next paint, where following would be a frame late.
 */
export function useLaidOutHeight(ref: RefObject<HTMLElement | null>, contentKey?: unknown): number | null {
  const [height, setHeight] = useState<number | null>(null);
  useLayoutEffect(() => {
    const element = ref.current;
    if (!element) return;
    const measure = () => setHeight(element.offsetHeight);
    measure();
    return observeSize(element, measure);
  }, [ref, contentKey]);
  return height;
}
