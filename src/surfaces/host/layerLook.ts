import type { Size } from "@/platform/window";
import type { SlotName } from "./hostProps";
import { isPreview, type SurfaceName, type SurfacePresentation } from "./protocol";

/** Shares of the host's width or height. */
export const DRAWER_TRAVEL = 0.78;
const DRAWER_UNDERLAY_SHIFT = 0.12;
const PREVIEW_RISE = 0.68;

export interface SurfaceShape
  extends Pick<SurfacePresentation, "revealDirection" | "revealFraction" | "cardScale" | "cornerRadius"> {
  surface: SurfaceName;
}

/** The way in which a drawer's foreground goes to open: the profile's to the left. */
export const drawerDirection = (surface: SurfaceName) => (surface === "profile-sidebar" ? -1 : 1);

export const revealSign = (direction: SurfacePresentation["revealDirection"]) =>
  direction === "up" ? -1 : 1;

/** Nothing where it changes nothing: a transform blurs text and traps what is fixed. */
function moved(x: number, y: number, scale = 1) {
  const transform = x === 0 && y === 0 && scale === 1 ? "" : `translate(${x}px, ${y}px) scale(${scale})`;
  return { transform, willChange: transform && "transform" };
}

/** The style of a layer at this progress. */
export function layerLook(slot: SlotName, shape: SurfaceShape, { width, height }: Size, progress: number) {
  const { surface, cardScale } = shape;
  const direction = drawerDirection(surface);
  const isDrawer = surface === "profile-sidebar" || surface === "lab-sidebar";
  if (slot === "revealed") {
    if (isDrawer) return moved(-direction * width * DRAWER_UNDERLAY_SHIFT * (1 - progress), 0);
    if (isPreview(surface)) return moved(0, height * PREVIEW_RISE * (1 - progress));
    if (surface !== "focus-surface") return {};
    return { ...moved(0, 0, 1 - (1 - cardScale) * (1 - progress)), opacity: progress };
  }
  if (!isDrawer && surface !== "context-reveal") return {};
  const x = isDrawer ? direction * width * DRAWER_TRAVEL * progress : 0;
  const y = isDrawer ? 0 : revealSign(shape.revealDirection) * height * shape.revealFraction * progress;
  return {
    ...moved(x, y, 1 - (1 - cardScale) * progress),
    borderRadius: progress === 0 ? "" : `${shape.cornerRadius * progress}px`,
  };
}

/** Who reaches a layer. It follows the owner's state, not the progress. */
export function layerReach(slot: SlotName, surface: SurfaceName, open: boolean) {
  const modal = open && !isPreview(surface);
  if (slot === "revealed") return { untouchable: !open, hidden: !open, modal };
  const untouchable = open && (surface === "focus-surface" || surface === "context-reveal");
  return { untouchable, hidden: modal, modal: false };
}
