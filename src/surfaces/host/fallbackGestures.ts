import { listen, together } from "@/lib/listen";
import { isTextField } from "@/platform/input/focus";
import { attachPan, type PanOptions } from "@/platform/input/gestures";
import type { Size } from "@/platform/window";
import type { FallbackMotion } from "./fallbackMotion";
import { DRAWER_TRAVEL, drawerDirection, revealSign, type SurfaceShape } from "./layerLook";

/** A swipe from this near to a side edge is the browser's way back or forward. */
const EDGE_GUARD = 32;
const CARD_INSET = 0.03;
const CLOSED_LIMIT = 0.01;
export const SIDE_DRAG = { axis: "x", startDistance: 8, failDistance: 12 } as const;
export const REVEAL_DRAG = { axis: "y", startDistance: 10, failDistance: 24 } as const;

export interface GestureHost {
  element: HTMLElement;
  motion: FallbackMotion;
  size(): Size;
  shape(): SurfaceShape;
}

export function placeOf(down: MouseEvent, element: HTMLElement) {
  const { left, top } = element.getBoundingClientRect();
  return { x: down.clientX - left, y: down.clientY - top };
}

/** A drag that a second finger prevents, as long as it hasn't begun. */
export function attachDrag({ element, motion }: GestureHost, options: PanOptions): () => void {
  let oneFinger = true;
  return together(
    listen<PointerEvent>(element, "pointerdown", (down) => {
      oneFinger = down.isPrimary;
    }),
    attachPan(element, {
      ...options,
      judge: (pan, verdict) => (oneFinger ? (options.judge?.(pan, verdict) ?? verdict) : "fail"),
      onStart: motion.beginDrag,
      onCancel: motion.cancelDrag,
    }),
  );
}

/** The profile drawer opens from anywhere and closes from the strip of the foreground that stays in sight. */
export function attachSideDrag(host: GestureHost): () => void {
  const { element, motion } = host;
  const { surface } = host.shape();
  const direction = drawerDirection(surface);
  const isProfile = surface === "profile-sidebar";
  const isClosed = () => motion.progress.get() <= CLOSED_LIMIT;
  return attachDrag(host, {
    ...SIDE_DRAG,
    accepts(down) {
      const { width } = host.size();
      const { x } = placeOf(down, element);
      // In a field, a sideways drag selects text.
      if (x <= EDGE_GUARD || x >= width - EDGE_GUARD || isTextField(down.target as HTMLElement)) return false;
      const cardEnd = width * (1 - (DRAWER_TRAVEL + CARD_INSET) * motion.progress.get());
      return !isProfile || isClosed() || x <= cardEnd;
    },
    judge({ dx, dy }, verdict) {
      if (!isProfile) return verdict;
      if (isClosed() && dx > SIDE_DRAG.startDistance) return "fail";
      if (Math.abs(dx) > Math.abs(dy)) return verdict;
      return Math.abs(dy) > SIDE_DRAG.failDistance ? "fail" : "wait";
    },
    onMove: ({ dx }) => motion.moveDrag((direction * dx) / (DRAWER_TRAVEL * host.size().width)),
    onEnd: ({ velocityX }) => motion.endDrag(velocityX, direction),
  });
}

/** The band that the card has uncovered, by moving and by shrinking about its middle, is the revealed content's. */
export function isOnCard(host: GestureHost, down: MouseEvent): boolean {
  const { revealDirection, revealFraction, cardScale } = host.shape();
  const { height } = host.size();
  const band = height * (revealFraction + (1 - cardScale) / 2) * host.motion.progress.get();
  const { y } = placeOf(down, host.element);
  return revealDirection === "up" ? y <= height - band : y >= band;
}

/**
 * A card that still moves covers what a quick finger is after, so it takes no gesture before it rests. But one that was
 * pulled down may be pushed back up at once.
 */
const isAtRest = ({ motion }: GestureHost) => motion.progress.get() === 1;
const takesDrag = (host: GestureHost) => host.shape().revealDirection === "down" || isAtRest(host);

export function attachRevealDrag(host: GestureHost): () => void {
  const sign = () => revealSign(host.shape().revealDirection);
  const travel = () => Math.max(1, host.size().height * host.shape().revealFraction);
  return attachDrag(host, {
    ...REVEAL_DRAG,
    accepts: (down) => takesDrag(host) && isOnCard(host, down),
    // A second pull would hold the card short of where it opens.
    judge: ({ dy }, verdict) => (isAtRest(host) || sign() * dy < 0 ? verdict : "wait"),
    onMove: ({ dy }) => host.motion.moveDrag((sign() * dy) / travel()),
    onEnd: ({ velocityY }) => host.motion.endDrag(velocityY, sign()),
  });
}

export function attachRevealTap(host: GestureHost): () => void {
  let pressedAtRest = false;
  const onClick = (event: MouseEvent) => {
    // The keyboard's clicks are for the control that has the focus.
    if (event.detail === 0 || !isOnCard(host, event)) return;
    event.stopPropagation();
    if (pressedAtRest) host.motion.tap();
  };
  return together(
    listen(host.element, "pointerdown", () => {
      pressedAtRest = isAtRest(host);
    }),
    listen(host.element, "click", onClick, { capture: true }),
  );
}
