import { type RefObject, useLayoutEffect, useState } from "react";
import { observeSize } from "@/platform/measure";

type ElementRef = RefObject<HTMLElement | null>;

function useLength(ref: ElementRef, side: "offsetHeight" | "offsetWidth", contentKey?: unknown) {
  const [length, setLength] = useState<number | null>(null);
  useLayoutEffect(() => {
    const element = ref.current;
    if (!element) return;
    const measure = () => setLength(element[side]);
    measure();
    return observeSize(element, measure);
  }, [ref, side, contentKey]);
  return length;
}

/**
 * The element's height, known before its first paint and followed from then on; null until it is laid out.
 * A new `contentKey` measures before the next paint, where following would be a frame late.
 */
export function useLaidOutHeight(ref: ElementRef, contentKey?: unknown): number | null {
  return useLength(ref, "offsetHeight", contentKey);
}

export function useLaidOutWidth(ref: ElementRef): number | null {
  return useLength(ref, "offsetWidth");
}
