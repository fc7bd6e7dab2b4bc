import { type CSSProperties, type RefCallback, useEffect, useState } from "react";
import { type AnimatedValue, createAnimatedValue } from "./animatedValue";

/** One value for the component's life; leaving the screen interrupts its animation. */
export function useAnimatedValue(initial: number): AnimatedValue {
  const [value] = useState(() => createAnimatedValue(initial));
  useEffect(() => value.stop, [value]);
  return value;
}

/** Written as they stand: a length needs its unit, and "" removes the property. */
type WrittenStyle = Partial<Record<keyof CSSProperties | `--${string}`, string | number>>;

/** A `ref` that keeps the element's style in step with the values, frame by frame, without a React draw. */
export function animatedStyle(
  values: readonly Pick<AnimatedValue, "subscribe">[],
  compute: () => WrittenStyle,
): RefCallback<HTMLElement> {
  return (element) => {
    if (!element) return;
    const write = () => {
      for (const [name, value] of Object.entries(compute())) {
        if (name.startsWith("--")) element.style.setProperty(name, String(value));
        else Object.assign(element.style, { [name]: value });
      }
    };
    write();
    const stops = values.map((value) => value.subscribe(write));
    return () => {
      for (const stop of stops) stop();
    };
  };
}

/** A vertical offset as a transform; none at rest, where it would trap fixed children and blur text. */
export function translateY(offset: number): string {
  return offset === 0 ? "" : `translateY(${offset}px)`;
}
