import { useStore } from "@/lib/useStore";
import { frameSize, type Size, safeAreaInsets } from "@/platform/window";

/** The room in which a layer places things: the frame, and what the system covers of it. */
export interface Viewport extends Size {
  insets: { top: number; bottom: number };
}

export function useViewport(): Viewport {
  const { width, height } = useStore(frameSize);
  return { width, height, insets: useStore(safeAreaInsets) };
}
