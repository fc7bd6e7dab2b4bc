import { useMediaSources } from "@/composer/tools/intake/useIntakes";
import type { ScreenState } from "../useConversationScreen";

/** When the screen can take attachments, and when its "+" opens the tools in place of the large editor. */
export function useCaptureRules(screen: ScreenState) {
  const { timelineShown, focusLayer, presentation } = screen;
  const { photosAvailable, cameraAvailable } = useMediaSources();
  const writing = screen.active && screen.canModify && !screen.record.missing && !screen.expanded;
  const inFront = timelineShown || (focusLayer.on && !screen.editBubble);
  const captureAllowed =
    writing && inFront && presentation.kind !== "merge-selection" && !screen.info.presented;
  return {
    captureAllowed,
    toolsEligible: captureAllowed && (timelineShown || photosAvailable || cameraAvailable),
  };
}
