import { useEffectEvent, useLayoutEffect, useRef } from "react";

/** Reacts to every change of a value, but not to its first one; in the same task, so still inside a tap. */
export function useOnChange<Value>(value: Value, react: (previous: Value) => void): void {
  const seen = useRef(value);
  const reactNow = useEffectEvent(react);
  useLayoutEffect(() => {
    const previous = seen.current;
    seen.current = value;
    if (previous !== value) reactNow(previous);
  }, [value]);
}
