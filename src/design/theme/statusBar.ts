import { useLayoutEffect } from "react";
import { setThemeColor } from "@/platform/window";

let resting: string | undefined;
const claims: { color: string }[] = [];

function paint(): void {
  const color = claims.at(-1)?.color ?? resting;
  if (color) setThemeColor(color);
}

/** The colour of the bar while nothing claims it. */
export function setRestingStatusBarColor(color: string): void {
  resting = color;
  paint();
}

/** A page can't hide the status bar, so what covers the screen gives it its colour. The newest claim shows. */
export function useStatusBarColor(color: string | null): void {
  useLayoutEffect(() => {
    if (color === null) return;
    const claim = { color };
    claims.push(claim);
    paint();
    return () => {
      claims.splice(claims.indexOf(claim), 1);
      paint();
    };
  }, [color]);
}
