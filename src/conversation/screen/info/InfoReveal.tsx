/*
 * Wraps the conversation in a reveal whose hidden side holds the info pages. Their code is loaded
 * when the app is idle, but they are mounted only at the first opening and then stay mounted
 * through later closings. Once mounted, they report their height back to the reveal. If they can't
 * be loaded, the reveal is asked to close and the next opening starts afresh.
 */
import { type ReactNode, type RefObject, useEffect, useState } from "react";
import { LazyView, lazyComponent } from "@/design/LazyView";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { runAfterInteractions } from "@/platform/idle";
import type { Point } from "@/platform/measure";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { ContextReveal } from "../../panels/reveal/ContextReveal";
import type { TimelineFollowHandle } from "../../timeline/timelineProps";
import type { ScreenProps } from "../useConversationScreen";

const pager = lazyComponent(async () => (await import("./ScreenInfoPager")).ScreenInfoPager);

interface InfoRevealProps extends ScreenProps {
  timelineRef: RefObject<TimelineFollowHandle | null>;
  infoButtonRef: RefObject<HTMLElement | null>;
  children: ReactNode;
}

/** Makes the conversation a card that slides down over its info pages. */
export function InfoReveal({ screen, timelineRef, infoButtonRef, children }: InfoRevealProps) {
  const { strings } = useAppLanguage();
  const [height, setHeight] = useState(0);
  // The pages read every attachment and count every message: opening a conversation shouldn't pay for that.
  const [wanted, setWanted] = useState(false);
  const [missing, setMissing] = useState(false);
  // Opening sets `wanted`; closing alone doesn't clear it. Only after a failure does closing clear
  // both flags, so that the next opening mounts the pages again.
  if (screen.info.presented !== wanted && (missing || !wanted)) {
    setWanted(screen.info.presented);
    setMissing(false);
  }
  function giveUp() {
    setMissing(true);
    screen.info.requestClose();
  }
  // Showing the pages tries again, and reports a failure then.
  useEffect(() => runAfterInteractions(() => void pager.load().catch(() => {})), []);
  // True for a finger below the top inset while the timeline is away from its top. Without a
  // timeline the comparison with false fails, and the answer is false.
  const scrollsBack = useLatestCallback(
    (finger: Point) => finger.y > screen.topInset && timelineRef.current?.isAtTop() === false,
  );

  return (
    <ContextReveal
      controller={screen.info}
      contextId={screen.conversationId}
      heading={strings.conversationInfo}
      contentHeight={height}
      returnFocusRef={infoButtonRef}
      scrolls={scrollsBack}
      revealed={
        wanted && <LazyView of={pager} onMissing={giveUp} screen={screen} onHeightChange={setHeight} />
      }
      testID="conversation-info-reveal"
    >
      {screen.info.presented && screen.backdrop.chatBackdrop}
      {children}
    </ContextReveal>
  );
}
