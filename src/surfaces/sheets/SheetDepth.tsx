import { createContext, type ReactNode, useContext, useEffect, useState } from "react";
import { easeOutCubic } from "@/design/animation/curves";
import { animatedStyle, useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { useStatusBarColor } from "@/design/theme/statusBar";
import { useTheme } from "@/design/theme/useTheme";
import { useReduceMotion } from "@/design/useReduceMotion";
import { createStore } from "@/lib/store";
import { useStore } from "@/lib/useStore";
import styles from "./SheetDepth.module.css";

export const SHEET_DEPTH_IN_MS = 340;
export const SHEET_DEPTH_OUT_MS = 280;

const AT_FULL_DEPTH = { shrink: 0.06, radius: 34, dimming: 0.32 };

export interface SheetDepth {
  /** Counts one more open sheet until the returned function is called; calling that again does nothing. */
  enter(): () => void;
}

const SheetDepthContext = createContext<SheetDepth>({ enter: () => () => {} });

/** The nearest provider; outside any, nothing recedes. */
export function useSheetDepth(): SheetDepth {
  return useContext(SheetDepthContext);
}

function createSheetCount() {
  const entered = new Set<object>();
  const anyOpen = createStore(false);
  const enter = () => {
    const sheet = {};
    entered.add(sheet);
    anyOpen.set(true);
    return () => {
      entered.delete(sheet);
      anyOpen.set(entered.size > 0);
    };
  };
  return { anyOpen, controls: { enter } };
}

/** Draws its children as the screen that shrinks and darkens, once, behind any number of sheets. */
export function SheetDepthProvider({ children }: { children: ReactNode }) {
  const [{ anyOpen, controls }] = useState(createSheetCount);
  const receded = useStore(anyOpen);
  const instant = useReduceMotion();
  const depth = useAnimatedValue(0);
  useEffect(() => {
    const target = receded ? 1 : 0;
    const duration = receded ? SHEET_DEPTH_IN_MS : SHEET_DEPTH_OUT_MS;
    if (instant || depth.get() === target) depth.set(target);
    else depth.timing(target, { duration, easing: easeOutCubic });
  }, [receded, instant, depth]);

  const { cameraBackdrop } = useTheme().colors;
  useStatusBarColor(receded ? cameraBackdrop : null);

  const screen = animatedStyle([depth], () => ({
    borderRadius: `${AT_FULL_DEPTH.radius * depth.get()}px`,
    // None at rest, where it would trap fixed children and blur text.
    transform: instant || depth.get() === 0 ? "" : `scale(${1 - AT_FULL_DEPTH.shrink * depth.get()})`,
    willChange: depth.get() === 0 ? "" : "transform",
  }));
  const dimming = animatedStyle([depth], () => ({ opacity: AT_FULL_DEPTH.dimming * depth.get() }));
  return (
    <SheetDepthContext value={controls}>
      <div className={styles.stage}>
        <div ref={screen} className={styles.screen} data-testid="sheet-depth-screen">
          {children}
        </div>
        {/* Over the whole stage, whose colour it has: inside the scaled screen it leaves bright seams at the edges. */}
        <div ref={dimming} className={styles.dimming} />
      </div>
    </SheetDepthContext>
  );
}
