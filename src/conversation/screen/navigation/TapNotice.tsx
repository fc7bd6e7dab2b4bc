import { TargetUnavailableNotice } from "../../timeline/TargetUnavailableNotice";
import type { ScreenProps } from "../useConversationScreen";

/** Says, below whichever header shows, why the message that was asked for can't be shown. */
export function TapNotice({ screen: { targets, focusLayer, topInset } }: ScreenProps) {
  const { tapNotice } = targets;
  const top = focusLayer.on ? Math.max(topInset, focusLayer.headerHeight) : topInset;
  return (
    tapNotice && <TargetUnavailableNotice key={tapNotice.key} reason={tapNotice.reason} topInset={top} />
  );
}
