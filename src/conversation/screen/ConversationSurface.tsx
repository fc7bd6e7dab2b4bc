/*
 * Lays out the timeline's viewport with the composer's dock over its lower part, and the archived
 * notice after both. It keeps no state: the dock's form, label and concealment are worked out from
 * `screen` on each render, and the dock reports its height back through `screen.geometry`, from
 * which the viewport takes its bottom inset.
 */
import type { RefObject } from "react";
import type { TimelineFollowHandle } from "../timeline/timelineProps";
import styles from "./ConversationScreen.module.css";
import { ConversationViewport } from "./ConversationViewport";
import { ArchivedNotice } from "./dock/ArchivedNotice";
import { ComposerDock } from "./dock/ComposerDock";
import { ScreenComposer } from "./dock/ScreenComposer";
import type { ScreenProps } from "./useConversationScreen";

interface ConversationSurfaceProps extends ScreenProps {
  timelineRef: RefObject<TimelineFollowHandle | null>;
}

/** The viewport, and under it the composer's dock or the notice that takes its place. */
export function ConversationSurface({ screen, timelineRef }: ConversationSurfaceProps) {
  // A running selection or an open excerpt selection conceals the dock but leaves it mounted, so
  // the composer inside keeps its component state. Only `canModify` turning false unmounts it.
  return (
    <>
      <div className={styles.surface} onPointerDownCapture={() => screen.menuSession.release("touch")}>
        <ConversationViewport screen={screen} timelineRef={timelineRef} />
        {screen.canModify && (
          <ComposerDock
            form={screen.expanded ? "expanded" : screen.editBubble ? "editBubble" : "docked"}
            countLabel={screen.focusLayer.countLabel}
            firstChat={screen.firstChat && !screen.selection.running}
            concealed={screen.selection.running || screen.actions.excerpts.selecting !== null}
            onHeightChange={screen.geometry.onDockHeight}
            watchLayout={screen.watchLayout}
          >
            <ScreenComposer screen={screen} />
          </ComposerDock>
        )}
      </div>
      {screen.composerOn && screen.record.archived && <ArchivedNotice />}
    </>
  );
}
