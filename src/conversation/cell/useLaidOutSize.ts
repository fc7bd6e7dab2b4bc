import { type RefCallback, useState } from "react";
import { observeSize } from "@/platform/measure";
import type { Size } from "@/platform/window";

const differs = (a: Size, b: Size) =>
  Math.abs(a.width - b.width) >= 0.5 || Math.abs(a.height - b.height) >= 0.5;

/** The size of the element that gets the `ref`, for an outline drawn around it; null until it has one. */
export function useLaidOutSize(): [Size | null, RefCallback<HTMLElement>] {
  const [size, setSize] = useState<Size | null>(null);
  const ref: RefCallback<HTMLElement> = (element) => {
    if (!element) return;
    return observeSize(element, (next) => {
      if (next.width > 0 && next.height > 0) setSize((held) => (!held || differs(held, next) ? next : held));
    });
  };
  return [size, ref];
}
