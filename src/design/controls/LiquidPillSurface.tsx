import { useEffect, useState } from "react";
import { systemTimers } from "@/platform/timers";
import { MorphGlassPill, type MorphGlassPillProps } from "./MorphGlassPill";

export const GLASS_SETTLE_MS = 450;

/** False at first, and true from `GLASS_SETTLE_MS` after the caller was mounted. */
export function useGlassSettled(): boolean {
  const [settled, setSettled] = useState(false);
  useEffect(() => systemTimers.after(GLASS_SETTLE_MS, () => setSettled(true)), []);
  return settled;
}

/** Always false: no browser refracts, and live blurs over a scrolling list are slow. Callers draw their plain view. */
export function useLiquidPillAvailable(): boolean {
  return false;
}

/** The place of a glass material, which in a browser is an opaque plate like any other pill. */
export function LiquidPillSurface({ style, children }: Pick<MorphGlassPillProps, "style" | "children">) {
  return <MorphGlassPill style={style}>{children}</MorphGlassPill>;
}
