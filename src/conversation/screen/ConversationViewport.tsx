/*
 * Stacks the timeline, the focus over it, the way to the latest message and the selection bar in
 * one viewport. There are two ways to show a focus: with `native` set, `NativeThoughtFocus` takes
 * the timeline and the focus together, and otherwise the focus is laid over the timeline with a
 * scrim between. The dock's height runs through all of it, as the timeline's bottom inset and as
 * the extent of the focus layer and scrim. Commands to the timeline go through `timelineRef`,
 * which `ConversationTimeline` receives as its follow handle.
 */
import { type RefObject, useLayoutEffect } from "react";
import type { AnimatedValue } from "@/design/animation/animatedValue";
import { useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { classes } from "@/design/css";
import { endTransition, stepTransition } from "@/diagnostics/transitionProbes";
import { together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { rescueKeyboardFocus } from "../focus/focusRescue";
import { NativeThoughtFocus } from "../focus/NativeThoughtFocus";
import { setFocusDockExtent, ThoughtFocusBackdrop } from "../focus/ThoughtFocusBackdrop";
import { ConversationTimeline } from "../timeline/ConversationTimeline";
import type { TimelineFollowHandle } from "../timeline/timelineProps";
import styles from "./ConversationScreen.module.css";
import { FocusLayer } from "./focusLayer/FocusLayer";
import { FocusView } from "./focusLayer/FocusView";
import { WayToLatest } from "./navigation/WayToLatest";
import { rowUnderFocus, timelineIsActive } from "./presentation";
import { ScreenSelectionBar } from "./selection/ScreenSelectionBar";
import type { ScreenProps } from "./useConversationScreen";

/** The scrim under a focus. It fills its positioned parent and goes on behind a dock of this height. */
function FocusScrim({ progress, dock }: { progress: AnimatedValue; dock: number }) {
  const dockExtent = useAnimatedValue(dock);
  // A layout effect runs before the browser paints, so the scrim gets a new dock height in the
  // same frame in which the dock shows it.
  useLayoutEffect(() => setFocusDockExtent(dockExtent, dock), [dockExtent, dock]);
  return <ThoughtFocusBackdrop progress={progress} dockExtent={dockExtent} />;
}

interface ConversationViewportProps extends ScreenProps {
  timelineRef: RefObject<TimelineFollowHandle | null>;
}

/** The timeline and the focus over it. Both reach under the dock, so they keep their size when it grows. */
export function ConversationViewport({ screen, timelineRef }: ConversationViewportProps) {
  const { presentation, focusLayer, canModify, active, following, expanded, timelineShown } = screen;
  const { navigation, goElsewhere } = screen.targets;
  const { selection } = screen.selection;
  // Without the right to modify no dock is rendered, so its last measured height must not go on
  // insetting the timeline.
  const dock = canModify ? screen.geometry.dock : 0;

  const inFront = active && !screen.info.presented;
  // True while a focus is on its way out: the presentation has already gone back to the timeline,
  // but the focus layer is still visible. What `beginReturn` gives back becomes the effect's
  // cleanup, so it runs when the layer has gone, when the info pages come in front, or on unmount.
  const returning = inFront && timelineIsActive(presentation) && focusLayer.visible;
  useLayoutEffect(
    () => (returning ? timelineRef.current?.beginReturn() : undefined),
    [returning, timelineRef],
  );

  // The callback keeps its identity between renders. A new one each time would make React detach
  // and attach the viewport again on each render, restarting the layout watch and the focus
  // rescue.
  const attach = useLatestCallback((viewport: HTMLElement | null) => {
    // Answers false when there is no timeline to ask, so the rescue learns that the row wasn't
    // revealed.
    const goToRow = (id: string) => timelineRef.current?.revealInPlace(id) ?? false;
    const stopRescue = viewport ? rescueKeyboardFocus(viewport, goToRow) : () => {};
    return together(screen.watchLayout("viewport", viewport), stopRescue);
  });

  function onListLoad(durationMs: number) {
    // The step has to be recorded before the transition ends, as it belongs to `chat_open`.
    stepTransition("list_loaded", "chat_open");
    endTransition("chat_open");
    screen.benchmark?.onListLoad(durationMs);
  }

  const { native } = focusLayer;
  // Built once as an element because it is used in more than one place: as foreground and fallback
  // of the native focus, or by itself. `inert` follows `timelineShown` alone, while `active` also
  // needs the screen in front, so open info pages make the timeline inactive without making it
  // inert here.
  const timeline = (
    <div
      className={classes(styles.underlay, screen.info.presented && styles.lowered)}
      inert={!timelineShown}
      data-testid="timeline-underlay"
    >
      <ConversationTimeline
        conversationId={screen.conversationId}
        active={timelineShown && inFront}
        topContentInset={screen.topInset}
        bottomContentInset={dock}
        targetMessageId={navigation.targetMessageId}
        navigationRequest={navigation.seq}
        arrivalAnnouncement={navigation.announcement}
        selection={selection ?? undefined}
        followHandleRef={timelineRef}
        onFollowingChange={following.onFollowingChange}
        onPresentationReady={screen.onBuilt}
        onListLoad={onListLoad}
        onTargetElsewhere={goElsewhere}
      />
    </div>
  );
  // Falsy when there is no focus to show. The same element goes inside `NativeThoughtFocus` or to
  // the end of the viewport, never to both.
  const focus = focusLayer.view && (
    <FocusLayer layer={focusLayer} dock={dock} rowBeneath={rowUnderFocus(focusLayer.view)}>
      <FocusView screen={screen} focus={focusLayer.view} />
    </FocusLayer>
  );

  return (
    <div ref={attach} className={classes(styles.viewport, expanded && styles.hidden)} inert={expanded}>
      {native ? (
        <NativeThoughtFocus {...native} active={focusLayer.on} foreground={timeline} fallback={timeline}>
          {focus}
        </NativeThoughtFocus>
      ) : (
        timeline
      )}
      <div className={styles.aboveDock}>
        {timelineShown && !selection && <WayToLatest {...following} />}
        {focusLayer.visible && !native && <FocusScrim progress={focusLayer.progress} dock={dock} />}
      </div>
      {/* In here, so that the keyboard's focus returns to the rows when the bar goes. */}
      {selection && <ScreenSelectionBar screen={screen} selection={selection} />}
      {!native && focus}
    </div>
  );
}
