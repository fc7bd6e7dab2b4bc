/*
 * Provides the lab's stand-alone implementation of the native surface module, built on the in-app
 * fallback. The host turns its props into a look, hands the motion and events to the fallback and
 * passes the look to its slots through a context. The slots then add dimming, a background and a
 * grip. The drags come from attachNativeDrag, and the exported object has the shape under which
 * the module is registered.
 */
import { createContext, use } from "react";
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { classes } from "@/design/css";
import { keepTextFocus } from "@/design/layers/keepTextFocus";
import type { SurfaceEvent } from "@/surfaces/host/events";
import type { SlotName, SlotProps } from "@/surfaces/host/hostProps";
import type { NativeHostProps, NativeViews } from "@/surfaces/host/nativeViews";
import {
  isPreview,
  NATIVE_SURFACE_CAPABILITIES,
  NATIVE_SURFACE_PROTOCOL,
  type SurfaceName,
  TOUCH_TARGETS_INTERACTION,
} from "@/surfaces/host/protocol";
import { FallbackSlot, MotionContext, SurfaceFallback } from "@/surfaces/host/SurfaceFallback";
import { attachNativeDrag } from "./nativeDrags";
import styles from "./OrvellineNativeSurfaces.module.css";

/**
 * The opacity of the dimming at full progress. Subtle at half progress gives 0.35 × 0.5 = 0.175.
 */
const DIM = { none: 0, subtle: 0.35, strong: 0.8 };

/**
 * Maps an event's kind to the prop that receives it. The satisfies clause makes a new kind without
 * a handler a type error.
 */
const HANDLERS = {
  commit: "onCommit",
  cancel: "onCancel",
  open: "onOpen",
  close: "onClose",
  progress: "onProgress",
  nativeAction: "onNativeAction",
} as const satisfies Record<SurfaceEvent["kind"], keyof NativeHostProps>;

/**
 * Carries the host's look down to the slots, which aren't given the host's props. The default is a
 * plain look: no dimming, an opaque layer and no grip.
 */
const LookContext = createContext({ dim: 0, translucent: false, grip: false });

/** These surfaces lay their revealed layer over the screen; the others move the screen off it. */
export const coversScreen = (surface: SurfaceName) => isPreview(surface) || surface === "focus-surface";

/**
 * The fixed props follow the spread, so they win over whatever the caller passes. Each event is
 * copied before it goes to its handler, so the handler gets an object of its own.
 */
function Host(props: NativeHostProps) {
  const look = {
    dim: DIM[props.dim],
    translucent: props.material === "system" && !props.reducedTransparency,
    grip: coversScreen(props.surface) && props.interactiveRegion === "grip",
  };
  return (
    <LookContext value={look}>
      <SurfaceFallback
        {...props}
        baseline={false}
        ownDrag={attachNativeDrag}
        repeatsRests
        onEvent={(event) => props[HANDLERS[event.kind]]({ ...event })}
      />
    </LookContext>
  );
}

/**
 * Draws nothing outside a MotionContext, as there would be no progress to follow. Inside one, the
 * opacity is strength times progress, updated through the animated style.
 */
function Dimming({ strength }: { strength: number }) {
  const progress = use(MotionContext)?.progress;
  if (!progress) return null;
  return (
    <div
      ref={animatedStyle([progress], () => ({ opacity: strength * progress.get() }))}
      className={styles.dim}
    />
  );
}

/**
 * The screen's slot gets the dimming on top of its children, and the revealed slot gets the
 * background and perhaps the grip. The grip element attaches no drag itself: the host's drag goes
 * by the distance from the top, so moving this element would not move the region that reacts.
 */
function Slot({ children, className, ...props }: SlotProps & { slot: SlotName }) {
  const { dim, translucent, grip } = use(LookContext);
  const revealed = props.slot === "revealed";
  return (
    <FallbackSlot
      {...props}
      className={classes(revealed && (translucent ? styles.system : styles.opaque), className)}
    >
      {children}
      {!revealed && <Dimming strength={dim} />}
      {revealed && grip && (
        <div aria-hidden className={styles.grip} onMouseDown={keepTextFocus} data-testid="surface-grip" />
      )}
    </FallbackSlot>
  );
}

/** The surfaces with grip and edge drags, dimming and a material, over the fallback's motion. */
export const OrvellineNativeSurfaces = {
  protocolVersion: NATIVE_SURFACE_PROTOCOL,
  capabilities: {
    surfaces: NATIVE_SURFACE_CAPABILITIES,
    interactions: [TOUCH_TARGETS_INTERACTION, "profile-pane-close"],
  },
  views: { NativeSurfaceHost: Host, NativeSurfaceSlot: Slot } satisfies NativeViews,
};
