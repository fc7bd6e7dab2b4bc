import { systemVersion } from "@/platform/systemVersion";
import type { StyleFragment } from "../css";

// A browser draws neither a scroll-edge effect nor a variable blur of its own: panes draw gradients.

export const isScopedSystemScrollEdgeAvailable = () => false;
export const useSystemScrollEdgeOwnsHeader = () => false;
export const isVariableBlurAvailable = () => false;

export function inspectScopedSystemScrollEdge() {
  return { available: false, protocol: null, registeredViews: 0, osVersion: systemVersion() };
}

interface VariableBlurProps {
  edge: "top" | "bottom";
  maxRadius: number;
  hold: number;
  style?: StyleFragment;
  testID?: string;
}

export function VariableBlur(_props: VariableBlurProps): null {
  return null;
}
