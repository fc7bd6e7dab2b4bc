/*
 * Draws a surface and its layers with plain elements, animated values and pointer gestures.
 * `SurfaceFallback` keeps one motion object for its lifetime, measures the container and attaches
 * the drags and taps that the surface allows; the motion follows the owner's `open` and reports
 * through `onEvent`. Progress and size reach `FallbackSlot` through a context as animated values,
 * and the slot turns them into a style on its element. A slot outside that context throws.
 */
import { createContext, use, useEffect, useLayoutEffect, useRef, useState } from "react";
import type { AnimatedValue } from "@/design/animation/animatedValue";
import { animatedStyle, useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { classes, css } from "@/design/css";
import { themeOfScheme } from "@/design/theme/theme";
import { useBackHandler } from "@/design/useBackHandler";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { observeSize } from "@/platform/measure";
import { attachRevealDrag, attachRevealTap, attachSideDrag, type GestureHost } from "./fallbackGestures";
import { createFallbackMotion, type MotionInputs } from "./fallbackMotion";
import type { SlotName, SlotProps, SurfaceInputs } from "./hostProps";
import { layerLook, layerReach, type SurfaceShape } from "./layerLook";
import type { SurfacePresentation } from "./protocol";
import styles from "./SurfaceFallback.module.css";

interface Motion extends SurfaceShape, Record<"progress" | "width" | "height", AnimatedValue> {
  open: boolean;
}

export const MotionContext = createContext<Motion | null>(null);

interface SurfaceFallbackProps
  extends SurfaceInputs,
    SurfacePresentation,
    Pick<MotionInputs, "onEvent" | "repeatsRests"> {
  /** Gives a sideways drag to the surfaces that have no gesture of their own. */
  baseline: boolean;
  /** In place of the usual drags, for a module that builds on this one. */
  ownDrag?(host: GestureHost): () => void;
}

/** Draws a surface by script. Its progress is written straight to the layers, so a drag draws no component. */
export function SurfaceFallback(props: SurfaceFallbackProps) {
  const {
    contextId,
    surface,
    open,
    reducedMotion,
    revealDirection,
    revealFraction,
    cardScale,
    cornerRadius,
  } = props;
  const container = useRef<HTMLDivElement>(null);
  const latest = useLatestCallback(() => props);
  // Made once from the first `open`. Later props reach the motion through `latest`, which it calls
  // whenever it needs them.
  const [motion] = useState(() => createFallbackMotion(open, latest));
  // Starts at 1, not 0, since a side drag divides by the width, which may not have been measured
  // yet.
  const width = useAnimatedValue(1);
  const height = useAnimatedValue(1);

  // Connects in a layout effect, before the effect below calls `follow`. A rest reached while
  // unconnected would be marked as reported without an event going out, and by default it wouldn't
  // be sent later for the same state.
  useLayoutEffect(() => motion.connect(), [motion]);
  useEffect(() => motion.follow(), [motion, open, reducedMotion, contextId]);
  useBackHandler(open, motion.back, "screen");

  useLayoutEffect(() => {
    if (!container.current) return;
    return observeSize(container.current, (size) => {
      width.set(size.width);
      height.set(size.height);
      latest().onLayout?.(size);
    });
  }, [width, height, latest]);

  const attach = useLatestCallback((gesture: (host: GestureHost) => () => void) => {
    const size = () => ({ width: width.get(), height: height.get() });
    return container.current
      ? gesture({ element: container.current, motion, size, shape: latest })
      : undefined;
  });
  const isReveal = surface === "context-reveal";
  // A reveal takes gestures only while open, so they can only close it; the profile drawer takes
  // them in both states, and other surfaces need `baseline`. `ownDrag` skips this choice but still
  // obeys `gestureEnabled` and `interactiveRegion`.
  const hasGestures = isReveal ? open : surface === "profile-sidebar" || props.baseline;
  const enabled = hasGestures && props.gestureEnabled !== false;
  const { ownDrag } = props;
  const drags = (ownDrag ? props.gestureEnabled !== false : enabled) && props.interactiveRegion !== "none";
  useEffect(() => {
    // `surface` must stay a dependency, because `attachSideDrag` reads it once, on attaching, to
    // fix the direction.
    if (drags) return attach(ownDrag ?? (surface === "context-reveal" ? attachRevealDrag : attachSideDrag));
  }, [drags, ownDrag, surface, attach]);
  useEffect(() => (enabled && isReveal ? attach(attachRevealTap) : undefined), [enabled, isReveal, attach]);

  const { colors } = themeOfScheme(props.colorScheme);
  const shape = { surface, revealDirection, revealFraction, cardScale, cornerRadius };
  return (
    <div
      ref={container}
      className={classes(styles.container, surface === "profile-sidebar" && styles.profile, props.className)}
      style={css({ "--surface-ground": colors.surface, "--surface-card": colors.background }, props.style)}
      data-testid={props.testID}
    >
      <MotionContext value={{ ...shape, open, progress: motion.progress, width, height }}>
        {props.children}
      </MotionContext>
    </div>
  );
}

export function FallbackSlot({
  slot,
  testID,
  className,
  inert,
  ...settings
}: SlotProps & { slot: SlotName }) {
  const motion = use(MotionContext);
  if (!motion) throw new Error("A surface's slot must stand inside <NativeSurfaceHost>");
  const { progress, width, height, open } = motion;
  const { untouchable, hidden, modal } = layerReach(slot, motion.surface, open);
  // For a `lab-sidebar` 400 px wide at progress 0.5, the foreground stands 156 px to the right
  // (400 × 0.78 × 0.5) and the revealed layer 24 px to the left (400 × 0.12 × 0.5). While closing,
  // the revealed layer stays painted until progress is exactly 0.
  const look = animatedStyle([progress, width, height], () => ({
    ...layerLook(slot, motion, { width: width.get(), height: height.get() }, progress.get()),
    // Still laid out, so that it can be measured, but not painted behind the screen.
    visibility: slot === "revealed" && !open && progress.get() === 0 ? "hidden" : "",
  }));
  return (
    <div
      {...settings}
      {...(modal && { role: "dialog", "aria-modal": true })}
      ref={look}
      className={classes(styles[slot], className)}
      inert={untouchable || inert}
      aria-hidden={hidden || undefined}
      data-testid={testID}
    />
  );
}
