import { type RefObject, useLayoutEffect } from "react";
import { classes } from "@/design/css";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { rescueKeyboardFocus } from "../focus/focusRescue";
import { ThoughtFocusUnderlay } from "../focus/ThoughtFocusUnderlay";
import { ConversationTimeline } from "../timeline/ConversationTimeline";
import type { TimelineFollowHandle } from "../timeline/timelineProps";
import styles from "./ConversationScreen.module.css";
import { FocusLayer } from "./focusLayer/FocusLayer";
import { FocusScrim } from "./focusLayer/FocusScrim";
import { FocusView } from "./focusLayer/FocusView";
import { WayToLatest } from "./navigation/WayToLatest";
import { timelineIsActive } from "./presentation";
import type { ConversationScreenProps } from "./screenProps";
import type { ScreenState } from "./useConversationScreen";

interface ConversationViewportProps {
  screen: ConversationScreenProps;
  state: ScreenState;
  timelineRef: RefObject<TimelineFollowHandle | null>;
}

/** The timeline and the focus over it. Both reach under the dock, so they keep their size when it grows. */
export function ConversationViewport({ screen, state, timelineRef }: ConversationViewportProps) {
  const { presentation, commands, focusLayer, canModify, relationsOn, active, following } = state;
  const { navigation, navigateTo } = state.targets;
  const { onAction, onLongPress } = state.actions;
  const expanded = presentation.kind === "composer-expanded";
  const timelineShown = timelineIsActive(presentation) && !focusLayer.visible;
  const dock = canModify ? state.geometry.dock : 0;

  const returning = active && timelineIsActive(presentation) && focusLayer.visible;
  useLayoutEffect(
    () => (returning ? timelineRef.current?.beginReturn() : undefined),
    [returning, timelineRef],
  );

  const onListLoad = useLatestCallback(() => screen.onListLoad?.());

  return (
    <div
      ref={rescueKeyboardFocus}
      className={classes(styles.viewport, expanded && styles.hidden)}
      inert={expanded}
    >
      <div className="fill" inert={!timelineShown} data-testid="timeline-underlay">
        <ThoughtFocusUnderlay active={focusLayer.visible}>
          <ConversationTimeline
            conversationId={screen.conversationId}
            localUserId={screen.localUserId}
            events={screen.events}
            repository={screen.timelineRepository}
            navigation={screen.navigationRepository}
            eventsRepository={screen.conversationEvents}
            active={timelineShown && active}
            topContentInset={state.topInset}
            bottomContentInset={dock}
            targetMessageId={navigation.targetMessageId}
            navigationRequest={navigation.seq}
            arrivalAnnouncement={navigation.announcement}
            canModify={canModify}
            onAction={onAction}
            onLongPress={onLongPress}
            onOpenOrigin={navigateTo}
            onOpenReplies={relationsOn ? commands.openReplies : undefined}
            onOpenContinueCard={relationsOn ? commands.openThought : undefined}
            followHandleRef={timelineRef}
            onFollowingChange={following.onFollowingChange}
            onPresentationReady={screen.onPresentationReady && state.onBuilt}
            onListLoad={onListLoad}
            onTargetElsewhere={screen.onTargetElsewhere}
          />
        </ThoughtFocusUnderlay>
      </div>
      <div className={styles.aboveDock}>
        {timelineShown && <WayToLatest {...following} />}
        {focusLayer.visible && <FocusScrim progress={focusLayer.progress} dock={dock} />}
      </div>
      {focusLayer.view && screen.relationRepository && (
        <FocusLayer layer={focusLayer} dock={dock}>
          <FocusView
            screen={screen}
            relations={screen.relationRepository}
            focus={focusLayer.view}
            commands={commands}
            canModify={canModify}
            onAction={onAction}
            onLongPress={onLongPress}
            navigateTo={navigateTo}
          />
        </FocusLayer>
      )}
    </div>
  );
}
