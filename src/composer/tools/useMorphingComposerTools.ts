import { createRef, type RefObject, useEffect, useState } from "react";
import { size } from "@/design/theme/tokens";
import { createStore, type Store, type WritableStore } from "@/lib/store";
import { measureInFrame } from "@/platform/measure";
import type { MorphOrigin } from "./morphGeometry";
import { createMorphTools, type MorphTools } from "./morphTools";

export type ToolsPanel = "photos" | "camera" | "scan";

export interface ComposerToolsController extends MorphTools {
  /** Stays set while the tools close, so that the panel is still drawn as they shrink. */
  panel: WritableStore<ToolsPanel | null>;
  triggerRef: RefObject<HTMLDivElement | null>;
  origin: Store<MorphOrigin>;
  /** Measures the trigger. One that isn't laid out keeps the origin as it was. */
  calibrate(): void;
}

function createController(): ComposerToolsController {
  const side = size.composerAction;
  const tools = createMorphTools();
  const panel = createStore<ToolsPanel | null>(null);
  const origin = createStore<MorphOrigin>({ x: 0, y: -1, size: side });
  const triggerRef = createRef<HTMLDivElement>();

  function calibrate() {
    const box = measureInFrame(triggerRef.current);
    if (!box?.width || !box.height) return;
    origin.set({ x: box.x + (box.width - side) / 2, y: box.y + (box.height - side) / 2, size: side });
  }

  return {
    ...tools,
    panel,
    origin,
    triggerRef,
    calibrate,
    toggle() {
      panel.set(null);
      calibrate();
      tools.toggle();
    },
  };
}

/** One for each conversation screen. It keeps its identity, so opening the tools doesn't redraw the screen. */
export function useMorphingComposerTools(): ComposerToolsController {
  const [controller] = useState(createController);
  useEffect(() => controller.dispose, [controller]);
  return controller;
}
