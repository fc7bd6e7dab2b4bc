import type { MouseEvent, ReactNode } from "react";
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { BannerHost } from "@/design/banner/BannerHost";
import { Layer } from "@/design/layers/Layer";
import { useStatusBarColor } from "@/design/theme/statusBar";
import { useTheme } from "@/design/theme/useTheme";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./MediaViewer.module.css";
import { MessageTaskView } from "./overlays/MessageTaskView";
import type { Viewer } from "./useViewer";

/** How much of the backdrop a full drag towards closing takes away. */
const DISMISS_FADE = 0.6;

/** A button that kept the focus of a tap would take Space away from the video. */
function leaveFocus(event: MouseEvent): void {
  if ((event.target as Element).closest("button")) event.preventDefault();
}

/** The viewer's window: its backdrop, its keys, and the field or question that lies over it. */
export function ViewerLayer({ viewer, children }: { viewer: Viewer; children: ReactNode }) {
  const { opacity, closing, takeKey } = viewer;
  const {
    request: { compose },
    dismissProgress,
    close,
  } = viewer.stage;
  const { task, endTask } = viewer.commands;
  const { strings } = useAppLanguage();
  useStatusBarColor(useTheme().colors.viewerBar);
  return (
    <Layer
      modal
      aria-label={compose ? strings.previewTitle : strings.viewerMedia}
      testID="media-viewer"
      onBack={task ? endTask : () => close()}
      onKey={takeKey}
    >
      <div
        ref={animatedStyle([opacity], () => ({ opacity: opacity.get() }))}
        className={styles.viewer}
        data-closing={closing || undefined}
        onMouseDownCapture={leaveFocus}
      >
        <div
          ref={animatedStyle([dismissProgress], () => ({
            opacity: 1 - DISMISS_FADE * dismissProgress.get(),
          }))}
          className={styles.backdrop}
        />
        {children}
      </div>
      <BannerHost />
      {task && <MessageTaskView task={task} onEnd={endTask} />}
    </Layer>
  );
}
