import { useState } from "react";
import { useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { spacing } from "@/design/theme/tokens";
import { useTheme } from "@/design/theme/useTheme";
import { useChangeCauses } from "@/diagnostics/useChangeCauses";
import { useStore } from "@/lib/useStore";
import { fontScale, safeAreaInsets } from "@/platform/window";
import { isNativeFocusQaSelected } from "@/surfaces/host/nativeViews";
import { useNativeThoughtFocus } from "../../focus/useNativeThoughtFocus";
import { useThoughtFocusMotion } from "../../focus/useThoughtFocusMotion";
import { COUNT_LINE_CAP } from "../dock/ComposerDock";
import {
  type ConversationPresentation,
  isFocusPresentation,
  timelineIsActive,
  viewportPresentation,
} from "../presentation";

const FOCUS_HEADER_HEIGHT = 88;

/** The layer over the timeline: a reply focus, a continue focus, or the scrim around an edit's bubble. */
export function useFocusLayer(presentation: ConversationPresentation, goBack: () => void) {
  const on = isFocusPresentation(presentation) || presentation.kind === "edit-focus";
  const [isNative, setNative] = useState(isNativeFocusQaSelected);
  const controller = useNativeThoughtFocus(on, isNative, goBack);
  const motion = useThoughtFocusMotion(on && !isNative);
  const visible = isNative ? controller.visible : motion.visible;
  // The native surface fades the layer by itself.
  const whole = useAnimatedValue(1);

  // A focus that has been closed is still drawn while it fades.
  const [outgoing, setOutgoing] = useState(presentation);
  if (on && outgoing !== presentation) setOutgoing(presentation);
  useChangeCauses({ outgoingPresentation: outgoing });
  const shown = viewportPresentation(visible && timelineIsActive(presentation) ? outgoing : presentation);

  const safeTop = useStore(safeAreaInsets, (insets) => insets.top);
  const [headerHeight, reportHeaderHeight] = useState(safeTop + FOCUS_HEADER_HEIGHT);
  const [count, reportCount] = useState<string | null>(null);
  const captionHeight = useTheme().type.caption.lineHeight * Math.min(useStore(fontScale), COUNT_LINE_CAP);

  return {
    on,
    /** True until the layer has faded. */
    visible,
    progress: isNative ? whole : motion.progress,
    /** Null unless a lab has chosen the native surface; after a failure of that, null for good. */
    native: isNative ? { controller, onUnavailable: () => setNative(false) } : null,
    view: isFocusPresentation(shown) ? shown : null,
    headerHeight,
    reportHeaderHeight,
    countLabel: on ? count : null,
    /** The room that the count takes above the dock. */
    countLine: count === null ? 0 : Math.ceil(captionHeight) + spacing.xs,
    reportCount,
  };
}

export type FocusLayerState = ReturnType<typeof useFocusLayer>;
