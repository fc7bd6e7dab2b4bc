import type { ComponentType } from "react";
import { nativeBaselineNumber } from "@/platform/build";
import { optionalModule } from "@/platform/modules";
import type { SurfaceEvent } from "./events";
import type { SlotName, SlotProps, SurfaceHandlers, SurfaceInputs } from "./hostProps";
import {
  type SurfaceName,
  type SurfacePresentation,
  supportsSurface,
  supportsTouchTargets,
} from "./protocol";

const LEAST_BASELINE = 9;

/** An event without its kind, which the handler's name gives. */
export type NativePayload = Omit<SurfaceEvent, "kind"> & Record<string, unknown>;

export type NativeHostProps = SurfaceInputs &
  SurfacePresentation &
  Record<keyof SurfaceHandlers, (payload: NativePayload) => void>;

/** The module `OrvellineNativeSurfaces` registers these under `views`. */
export interface NativeViews {
  NativeSurfaceHost: ComponentType<NativeHostProps>;
  NativeSurfaceSlot: ComponentType<SlotProps & { slot: SlotName }>;
}

/** The native views, when they can serve this surface. */
export function resolveViews(surface: SurfaceName): NativeViews | null {
  try {
    const module = optionalModule("OrvellineNativeSurfaces");
    if (!supportsSurface(module, surface) || !supportsTouchTargets(module)) return null;
    if ((nativeBaselineNumber() ?? 0) < LEAST_BASELINE) return null;
    const views = module?.views as Partial<NativeViews> | undefined;
    return views?.NativeSurfaceHost && views.NativeSurfaceSlot ? (views as NativeViews) : null;
  } catch {
    // A module that can't be looked up is an absent one.
    return null;
  }
}

export function isNativeSurfaceAvailable(surface: SurfaceName): boolean {
  return resolveViews(surface) !== null;
}

export type FocusSurfaceQaMode = "current" | "candidate";

let focusSurfaceQaMode: FocusSurfaceQaMode = "current";

export const getFocusSurfaceQaMode = () => focusSurfaceQaMode;

/** Holds for this run only. */
export function setFocusSurfaceQaMode(mode: FocusSurfaceQaMode): void {
  focusSurfaceQaMode = mode;
}

/** Whether a conversation should try the native focus surface. */
export function isNativeFocusQaSelected(): boolean {
  return focusSurfaceQaMode === "candidate" && isNativeSurfaceAvailable("focus-surface");
}
