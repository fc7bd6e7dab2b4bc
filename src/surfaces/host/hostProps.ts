import type { CSSProperties, HTMLAttributes, ReactNode } from "react";
import type { ColorScheme, Size } from "@/platform/window";
import type { SurfaceEvent } from "./events";
import type { SurfaceName, SurfacePresentation } from "./protocol";

export type SurfaceImplementation = "native" | "fallback" | "baseline";

/** What the owner gives to whichever implementation draws the surface. */
export interface SurfaceInputs {
  /** Names the current use; events of an earlier one are dropped. */
  contextId: string;
  surface: SurfaceName;
  /** The state in which the surface comes to rest. */
  open: boolean;
  gestureEnabled?: boolean;
  progressEvents?: "coarse" | "none";
  reducedMotion: boolean;
  reducedTransparency: boolean;
  colorScheme: ColorScheme;
  className?: string;
  style?: CSSProperties;
  testID?: string;
  onLayout?(size: Size): void;
  /** The two slots; the later one lies above. */
  children: ReactNode;
}

export interface SurfaceHandlers {
  onCommit?(event: SurfaceEvent<"commit">): void;
  onCancel?(event: SurfaceEvent<"cancel">): void;
  onOpen?(event: SurfaceEvent<"open">): void;
  onClose?(event: SurfaceEvent<"close">): void;
  onProgress?(event: SurfaceEvent<"progress">): void;
  onNativeAction?(event: SurfaceEvent<"nativeAction">): void;
}

export interface NativeSurfaceHostProps extends SurfaceInputs, Partial<SurfacePresentation>, SurfaceHandlers {
  implementation?: "auto" | "fallback" | "baseline";
  onImplementation?(implementation: SurfaceImplementation): void;
  /** Drawn in place of the script fallback whenever the native views aren't used. */
  fallback?: ReactNode;
  onRejectedEvent?(): void;
}

export type SlotName = "foreground" | "revealed";

/** A slot fills the host unless its class or style places it; `inert` takes its touches away. */
export interface SlotProps extends Omit<HTMLAttributes<HTMLDivElement>, "slot"> {
  testID?: string;
}
