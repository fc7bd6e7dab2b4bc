import { useEffect, useLayoutEffect } from "react";
import { LazyView, lazyComponent } from "@/design/LazyView";
import { useStore } from "@/lib/useStore";
import { runAfterInteractions } from "@/platform/idle";
import type { ComposerToolsProps } from "./toolsProps";

const toolsLayer = lazyComponent(() => import("./ToolsLayer").then((code) => code.ToolsLayer));

/** The menu and the panels that grow out of the composer's "+". Draws nothing while they are closed. */
export function MorphingComposerTools(props: ComposerToolsProps) {
  const { controller, eligible } = props;
  const mounted = useStore(controller.state, (state) => state.mounted);
  useLayoutEffect(() => {
    if (!eligible) controller.close();
  }, [eligible, controller]);
  // A load that fails here is tried again, and reported, when the tools are opened.
  useEffect(() => runAfterInteractions(() => void toolsLayer.load().catch(() => {})), []);
  return eligible && mounted && <LazyView of={toolsLayer} onMissing={controller.close} {...props} />;
}
