import type { ReactNode } from "react";
import { animatedStyle, translateY } from "@/design/animation/useAnimatedValue";
import { FeedbackHeaderContext, FocusCountReportContext, FocusDockInsetContext } from "../../focus/contexts";
import type { FocusLayerState } from "./useFocusLayer";

const LIFT = 12;

interface FocusLayerProps {
  layer: FocusLayerState;
  /** The height of the dock that the view lies under; 0 without one. */
  dock: number;
  /** The row of the timeline to which one returns. */
  rowBeneath: string;
  children: ReactNode;
}

/** Fades a focus view in and out over its positioned parent, and joins it to the dock and the banners. */
export function FocusLayer({ layer, dock, rowBeneath, children }: FocusLayerProps) {
  const { progress } = layer;
  const moves = animatedStyle([progress], () => ({
    opacity: progress.get(),
    transform: translateY(-LIFT * (1 - progress.get())),
  }));
  return (
    <div
      ref={moves}
      className="fill pass"
      inert={!layer.on}
      data-testid="focus-layer"
      data-row-beneath={rowBeneath}
    >
      <FeedbackHeaderContext value={layer.reportHeaderHeight}>
        <FocusCountReportContext value={layer.reportCount}>
          <FocusDockInsetContext value={dock > 0 ? dock + layer.countLine : 0}>
            {children}
          </FocusDockInsetContext>
        </FocusCountReportContext>
      </FeedbackHeaderContext>
    </div>
  );
}
