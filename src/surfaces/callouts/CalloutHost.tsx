import { type ReactNode, useEffect, useState } from "react";
import { LazyView, lazyComponent } from "@/design/LazyView";
import { createSingleSlot } from "@/design/layers/singleSlot";
import { useStore } from "@/lib/useStore";
import { runAfterInteractions } from "@/platform/idle";
import { CalloutContext, type CalloutSpec } from "./useCallout";

const surface = lazyComponent(async () => (await import("./CalloutSurface")).CalloutSurface);

// Showing a callout tries again, and reports a failure then.
const loadAhead = () => runAfterInteractions(() => surface.load().catch(() => {}));

function createHost() {
  const slot = createSingleSlot<CalloutSpec>((callout) => callout.onClose?.());
  const hide = () => {
    const callout = slot.current.getSnapshot();
    if (callout) slot.dismiss(callout);
  };
  return { slot, controls: { show: slot.present, hide } };
}

/** Draws the one open callout of the app. Installed once, near the root. */
export function CalloutHost({ children }: { children: ReactNode }) {
  const [{ slot, controls }] = useState(createHost);
  const callout = useStore(slot.current);
  useEffect(loadAhead, []);
  return (
    <CalloutContext value={controls}>
      {children}
      {callout && (
        <LazyView
          of={surface}
          key={`${callout.anchor.x}:${callout.anchor.y}:${callout.title}`}
          callout={callout}
          onMissing={() => slot.dismiss(callout)}
          // Only its own: a choice may already have shown the next callout.
          dismiss={() => slot.dismiss(callout)}
        />
      )}
    </CalloutContext>
  );
}
