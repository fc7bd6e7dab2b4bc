import type { WheelEvent } from "react";

/** The `onWheel` of a row that scrolls sideways: a mouse has only this wheel, and there is no bar to drag. */
export function scrollSidewaysByWheel({ currentTarget, deltaX, deltaY }: WheelEvent): void {
  if (deltaX === 0) currentTarget.scrollBy(deltaY, 0);
}
