import type { RefCallback } from "react";
import { nextFrame } from "@/platform/idle";
import { observeSize } from "@/platform/measure";
import type { Timing } from "../animation/animatedValue";
import { animateElement } from "../animation/animateElement";
import { cubicBezier, durations } from "../timing";

const LAYOUT_CURVE = cubicBezier(0, 0, 0.58, 1);
const GROWTH = { duration: durations.arrival + 60, easing: LAYOUT_CURVE };
const BAR_PART = { duration: durations.standard, easing: LAYOUT_CURVE };

interface Place {
  container: HTMLElement;
  rect: DOMRect;
}

const containers = new Set<HTMLElement>();
const stops = new Set<() => void>();
let waiting = false;

/** The `ref` of a container whose children take part in `animateGrowth` and `animateBarPart`. */
export const layoutMotionRef: RefCallback<HTMLElement> = (container) => {
  if (!container) return;
  containers.add(container);
  return () => void containers.delete(container);
};

function readPlaces(): Map<HTMLElement, Place> {
  const places = new Map<HTMLElement, Place>();
  for (const container of containers) {
    for (const view of container.children) {
      if (view instanceof HTMLElement) places.set(view, { container, rect: view.getBoundingClientRect() });
    }
  }
  return places;
}

/** How far the view is from where it stood. A view inside another that moves is carried by that one. */
function shiftOf(view: HTMLElement | null, before: Map<HTMLElement, Place>, after: Map<HTMLElement, Place>) {
  for (let at = view; at; at = at.parentElement) {
    const [from, to] = [before.get(at)?.rect, after.get(at)?.rect];
    if (from && to) return { x: from.left - to.left, y: from.top - to.top };
  }
  return { x: 0, y: 0 };
}

/** React has let go of a removed view, so it can stand in its old place while it fades. */
function fadeOut(view: HTMLElement, { container, rect }: Place, timing: Timing): () => void {
  view.inert = true;
  Object.assign(view.style, { position: "absolute", left: 0, top: 0, width: `${rect.width}px` });
  container.append(view);
  const { left, top } = view.getBoundingClientRect();
  view.style.translate = `${rect.left - left}px ${rect.top - top}px`;
  return animateElement(view, { opacity: [1, 0] }, timing, () => view.remove());
}

function play(before: Map<HTMLElement, Place>, timing: Timing, fadesRemoved: boolean): void {
  const after = readPlaces();
  for (const [view, { rect }] of after) {
    const from = before.get(view)?.rect;
    const keyframes: PropertyIndexedKeyframes = from ? {} : { opacity: [0, 1] };
    if (from) {
      const own = shiftOf(view, before, after);
      const carried = shiftOf(view.parentElement, before, after);
      const [x, y] = [own.x - carried.x, own.y - carried.y];
      if (Math.hypot(x, y) >= 1) keyframes.translate = [`${x}px ${y}px`, "0 0"];
      // A view has its new height at once; it is uncovered as fast as those below it give way.
      const grown = rect.height - from.height;
      if (grown >= 1) keyframes.clipPath = [`inset(-100px -100px ${grown}px)`, "inset(-100px -100px 0)"];
    }
    if (Object.keys(keyframes).length > 0) stops.add(animateElement(view, keyframes, timing));
  }
  if (!fadesRemoved) return;
  for (const [view, place] of before) {
    if (!view.isConnected && place.container.isConnected) stops.add(fadeOut(view, place, timing));
  }
}

function animateNextLayout(timing: Timing, fadesRemoved: boolean): void {
  if (waiting || containers.size === 0) return;
  // Read as drawn, so that a change in the middle of another goes on from there.
  const before = readPlaces();
  waiting = true;
  nextFrame(() => {
    waiting = false;
    const [anyContainer] = containers;
    if (!anyContainer) return;
    // The newest size observer runs last, just before the paint: a list has put its scroll position right by then.
    const stopObserving = observeSize(anyContainer.ownerDocument.documentElement, () => {
      stopObserving();
      for (const stop of stops) stop();
      stops.clear();
      play(before, timing, fadesRemoved);
    });
  });
}

/** Call just before a change of state: marked views ease to their new places and new ones fade in. */
export function animateGrowth(reduceMotion: boolean): void {
  if (!reduceMotion) animateNextLayout(GROWTH, false);
}

/** Like `animateGrowth`, but shorter, and removed views fade out. */
export function animateBarPart(reduceMotion: boolean): void {
  if (!reduceMotion) animateNextLayout(BAR_PART, true);
}
