import type { OptionalModule } from "@/platform/modules";

export const NATIVE_SURFACE_PROTOCOL = 8;

export const NATIVE_SURFACE_CAPABILITIES = [
  "lab-sidebar",
  "profile-sidebar",
  "merge-preview",
  "preview",
  "context-reveal",
  "focus-surface",
] as const;

export type SurfaceName = (typeof NATIVE_SURFACE_CAPABILITIES)[number];

/** A module lists this when the controls drawn inside its slots receive touches. */
export const TOUCH_TARGETS_INTERACTION = "slot-touch-targets";

type Module = OptionalModule | null | undefined;

function lists(module: Module, list: "surfaces" | "interactions", name: string): boolean {
  const names = (module?.capabilities as Module)?.[list];
  return Array.isArray(names) && names.includes(name);
}

export function supportsSurface(module: Module, surface: SurfaceName = "lab-sidebar"): boolean {
  return module?.protocolVersion === NATIVE_SURFACE_PROTOCOL && lists(module, "surfaces", surface);
}

export function supportsTouchTargets(module: Module): boolean {
  return lists(module, "interactions", TOUCH_TARGETS_INTERACTION);
}

export function supportsProfilePaneClose(module: Module): boolean {
  return supportsSurface(module, "profile-sidebar") && lists(module, "interactions", "profile-pane-close");
}

export interface SurfacePresentation {
  revealDirection: "down" | "up";
  /** The share of the host's height by which a context reveal moves the foreground. */
  revealFraction: number;
  cardScale: number;
  cornerRadius: number;
  /** From this progress on, a slow release ends open. */
  snapThreshold: number;
  /** Pixels a second above which the direction of a release decides, not its place. */
  velocityThreshold: number;
  interactiveRegion: "none" | "grip" | "edge";
  material: "system" | "opaque";
  dim: "none" | "subtle" | "strong";
}

export const isPreview = (surface: SurfaceName) => surface === "preview" || surface === "merge-preview";

function within(value: number | undefined, usual: number, least: number, most: number): number {
  return value !== undefined && Number.isFinite(value) ? Math.min(most, Math.max(least, value)) : usual;
}

/** Fills in the defaults and holds every number within its range. */
export function surfacePresentation(
  inputs: { surface: SurfaceName } & Partial<SurfacePresentation>,
): SurfacePresentation {
  const { surface, interactiveRegion: region, dim } = inputs;
  const isFocus = surface === "focus-surface";
  const usualRegion = isFocus || isPreview(surface) ? "grip" : "edge";
  return {
    revealDirection: inputs.revealDirection === "up" ? "up" : "down",
    revealFraction: within(inputs.revealFraction, 0.36, 0.15, 0.85),
    cardScale: within(inputs.cardScale, isFocus ? 0.96 : 0.94, 0.85, 1),
    cornerRadius: within(inputs.cornerRadius, 24, 0, 48),
    snapThreshold: within(inputs.snapThreshold, 0.5, 0.2, 0.8),
    velocityThreshold: within(inputs.velocityThreshold, 600, 200, 2000),
    interactiveRegion: region === "none" || region === "grip" ? region : usualRegion,
    material: inputs.material === "opaque" ? "opaque" : "system",
    dim: dim === "none" || dim === "strong" ? dim : "subtle",
  };
}
