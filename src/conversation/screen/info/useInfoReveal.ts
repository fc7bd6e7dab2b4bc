import { useEffect, useState } from "react";
import type { ComposerToolsController } from "@/composer/tools/useMorphingComposerTools";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { appState } from "@/platform/appState";
import { useRevealController } from "../../panels/reveal/useRevealController";

/** The reveal behind the conversation. Leaving the app closes it. */
export function useInfoReveal(enabled: boolean, tools: ComposerToolsController) {
  const controller = useRevealController(enabled);
  const { requestClose } = controller;
  // Asked only now, so that opening the tools doesn't redraw the screen.
  const requestOpen = useLatestCallback(() => {
    if (tools.state.getSnapshot().target !== "tools") controller.requestOpen();
  });
  useEffect(
    () => appState.subscribe(() => appState.getSnapshot() !== "active" && requestClose()),
    [requestClose],
  );

  const [galleryRequest, setGalleryRequest] = useState(0);
  const openGallery = useLatestCallback(() => {
    setGalleryRequest((count) => count + 1);
    requestOpen();
  });
  return { ...controller, requestOpen, galleryRequest, openGallery };
}
