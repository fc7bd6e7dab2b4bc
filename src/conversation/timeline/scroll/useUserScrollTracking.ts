import { type RefObject, useEffect, useRef } from "react";
import { watchUserScroll } from "./userScroll";

/** Holds true from the start of the person's own scroll in this scroller until it rests; never causes a render. */
export function useUserScrollTracking(scrollerRef: RefObject<HTMLElement | null>): RefObject<boolean> {
  const userScrollingRef = useRef(false);
  useEffect(() => {
    if (!scrollerRef.current) return;
    const set = (scrolling: boolean) => () => {
      userScrollingRef.current = scrolling;
    };
    return watchUserScroll(scrollerRef.current, { onStart: set(true), onEnd: set(false) });
  }, [scrollerRef]);
  return userScrollingRef;
}
