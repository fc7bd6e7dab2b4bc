import { useEffect, useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { appState } from "@/platform/appState";
import { useRevealController } from "../../panels/reveal/useRevealController";

/** The reveal behind the conversation. Leaving the app closes it. */
export function useInfoReveal(enabled: boolean) {
  const controller = useRevealController(enabled);
  const { requestOpen, requestClose } = controller;
  useEffect(
    () => appState.subscribe(() => appState.getSnapshot() !== "active" && requestClose()),
    [requestClose],
  );

  const [galleryRequest, setGalleryRequest] = useState(0);
  const openGallery = useLatestCallback(() => {
    setGalleryRequest((count) => count + 1);
    requestOpen();
  });
  return { ...controller, galleryRequest, openGallery };
}
