import { useInsertionEffect, useRef, useState } from "react";

/** A function of fixed identity that calls the newest `callback`. Never call it while rendering. */
export function useLatestCallback<Args extends unknown[], Result>(
  callback: (...args: Args) => Result,
): (...args: Args) => Result {
  const holder = useRef(callback);
  // Insertion effects run before every layout effect, the children's included.
  useInsertionEffect(() => {
    holder.current = callback;
  });
  const [stable] = useState(
    () =>
      (...args: Args) =>
        holder.current(...args),
  );
  return stable;
}
