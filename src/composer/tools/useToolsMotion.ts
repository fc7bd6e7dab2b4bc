import { useEffect } from "react";
import { animatedStyle, useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { useViewport } from "@/design/layers/viewport";
import { useReduceMotion } from "@/design/useReduceMotion";
import { together } from "@/lib/listen";
import { nextFrame } from "@/platform/idle";
import { keyboard } from "@/platform/keyboard/keyboard";
import { systemTimers } from "@/platform/timers";
import { frameSize } from "@/platform/window";
import { mix, morphToolsGeometry, type toolsSizes } from "./morphGeometry";
import { MORPH_SPRING } from "./morphTools";
import type { ComposerToolsController } from "./useMorphingComposerTools";

/** The composer may still be moving when the tools open. */
const REMEASURE_AFTER_MS = [60, 160, 320, 640];

/** Keeps the origin on the trigger, which the keyboard and a turned phone move. */
function followTrigger(calibrate: () => void): () => void {
  let cancelFrame = () => {};
  const soon = () => {
    cancelFrame();
    cancelFrame = nextFrame(calibrate);
  };
  return together(
    ...REMEASURE_AFTER_MS.map((delay) => systemTimers.after(delay, calibrate)),
    keyboard.subscribe(({ type }) => (type === "frame" ? calibrate() : soon())),
    frameSize.subscribe(soon),
    () => cancelFrame(),
  );
}

interface MotionInputs extends ReturnType<typeof toolsSizes> {
  controller: ComposerToolsController;
  panelShown: boolean;
  topInset: number;
}

/** The `ref`s that move the surface and fade its menu and its panel, frame by frame. */
export function useToolsMotion({ controller, panelShown, topInset, ...sizes }: MotionInputs) {
  const { progress, origin, calibrate } = controller;
  const { menuWidth, menuHeight, galleryWidth, galleryHeight } = sizes;
  const viewport = useViewport();
  const reduced = useReduceMotion();
  const galleryProgress = useAnimatedValue(0);

  useEffect(() => followTrigger(calibrate), [calibrate]);
  useEffect(() => {
    if (reduced) galleryProgress.set(Number(panelShown));
    else galleryProgress.spring(Number(panelShown), MORPH_SPRING);
  }, [galleryProgress, panelShown, reduced]);

  const geometryAt = (opened: number, widened: number) =>
    morphToolsGeometry({
      origin: origin.getSnapshot(),
      progress: opened,
      // No browser draws over the soft keyboard.
      keyboardHeight: 0,
      keyboardFraction: 0,
      menuWidth: mix(menuWidth, galleryWidth, widened),
      menuHeight: mix(menuHeight, galleryHeight, widened),
      windowWidth: viewport.width,
      windowHeight: viewport.height,
      topInset: Math.max(viewport.insets.top, topInset),
    });
  const now = () => geometryAt(progress.get(), galleryProgress.get());
  const inputs = [progress, galleryProgress, origin];

  return {
    moveSurface: animatedStyle(inputs, () => {
      const { left, top, width, height, radius } = now();
      return {
        left: `${left}px`,
        top: `${top}px`,
        width: `${width}px`,
        height: `${height}px`,
        borderRadius: `${radius}px`,
        opacity: origin.getSnapshot().y < 0 ? 0 : 1,
      };
    }),
    fadeMenu: animatedStyle(inputs, () => ({ opacity: now().menuOpacity * (1 - galleryProgress.get()) })),
    fadePanel: animatedStyle(inputs, () => {
      // As large as the surface can become: above a keyboard the panel's buttons would be cut off otherwise.
      const { width, height } = geometryAt(1, 1);
      return {
        width: `${width}px`,
        height: `${height}px`,
        opacity: now().menuOpacity * galleryProgress.get(),
      };
    }),
  };
}
