import { type ReactNode, useEffect, useState } from "react";
import { LazyView, lazyComponent } from "@/design/LazyView";
import { createGestureRecorder, touchTrace } from "@/diagnostics/touchTrace";
import { useStore } from "@/lib/useStore";
import { observeTouches } from "@/platform/input/touches";
import { frameElement } from "@/platform/window";

const overlay = lazyComponent(async () => (await import("./TouchTraceOverlay")).TouchTraceOverlay);

/** While the touch trace is on, shows every gesture over the app. While it is off, nothing listens. */
export function TouchTraceRoot({ children }: { children: ReactNode }) {
  const { enabled, lines } = useStore(touchTrace);
  const [recorder] = useState(() => createGestureRecorder(Date.now));
  useEffect(() => {
    // Sheets and menus stand beside the frame, not in it.
    const page = frameElement()?.parentElement;
    if (enabled && page) return observeTouches(page, recorder);
  }, [enabled, recorder]);
  return (
    <>
      {children}
      {enabled && <LazyView of={overlay} onMissing={() => {}} lines={lines} />}
    </>
  );
}
