import { useSources } from "@/composer/tools/intake/useSources";
import type { ScreenState } from "../useConversationScreen";

/** From where the screen can take attachments now, and when its "+" opens the tools in place of the large editor. */
export function useCaptureRules(screen: ScreenState) {
  const { timelineShown, focusLayer, presentation } = screen;
  const sources = useSources();
  const writing = screen.active && screen.canModify && !screen.record.missing && !screen.expanded;
  const inFront = timelineShown || (focusLayer.on && !screen.editBubble);
  const captureAllowed =
    writing && inFront && presentation.kind !== "merge-selection" && !screen.info.presented;
  return {
    sources,
    toolsEligible: captureAllowed && (timelineShown || sources.photos || sources.camera),
  };
}
