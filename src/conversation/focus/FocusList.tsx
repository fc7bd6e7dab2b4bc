/*
 * Wires the rows of a focus view to one scroller that lives as long as the list is mounted. The
 * scroller is attached to the viewport and content elements, hears of new viewport heights, and
 * reaches the rows through two contexts, for anchoring and for toggled bodies. A rise of
 * `followKey` tells it to follow what was added.
 */
import { type ReactNode, useContext, useLayoutEffect, useRef, useState } from "react";
import { EnterView } from "@/design/motion/EnterView";
import { spacing } from "@/design/theme/tokens";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { MessageBodyToggleContext } from "../cell/contexts";
import { ViewportScrollView } from "../timeline/scroll/ViewportScrollView";
import { FocusAnchorContext, FocusDockInsetContext } from "./contexts";
import { createFocusScroller } from "./focusScroller";
import { turnPageOfMessages } from "./messageKeys";
import styles from "./ThoughtFocusShell.module.css";

interface FocusListProps {
  testID: string;
  headerHeight: number;
  followKey: number;
  anchoringHighlight: boolean;
  onPreviewShown: (shown: boolean) => void;
  children: ReactNode;
}

/**
 * The scrolling rows of a focus view. Mount it only once they are loaded: otherwise it would take their arrival
 * for an addition, and scroll from a highlighted row to the end.
 */
export function FocusList({
  testID,
  headerHeight,
  followKey,
  anchoringHighlight,
  onPreviewShown,
  children,
}: FocusListProps) {
  const dockInset = useContext(FocusDockInsetContext);
  const reduceMotion = useReduceMotion();
  // The scroller is made once and keeps this function, so it asks for the values when it needs
  // them. A plain object would hold it to the header height and dock inset of the first render.
  const host = useLatestCallback(() => ({
    headerHeight,
    dockInset,
    moves: !reduceMotion,
    onPreviewShown,
  }));
  // `anchoringHighlight` counts only at the first render; a later change of the prop has no effect
  // on this scroller.
  const [scroller] = useState(() => createFocusScroller(anchoringHighlight, host));
  const viewport = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  // Stands before the follow effect, as effects run in order and the scroller needs its elements
  // first. What `attach` returns is the effect's cleanup.
  useLayoutEffect(() => {
    if (viewport.current && content.current) return scroller.attach(viewport.current, content.current);
  }, [scroller]);

  // Starts at the key of the first render, so the rows present at mounting don't count as an
  // addition.
  const lastFollowKey = useRef(followKey);
  useLayoutEffect(() => {
    const rose = followKey > lastFollowKey.current;
    // Stored on a fall too, so that the next rise is noticed: from 5 to 4 nothing is followed, and
    // from 4 back to 5 the list follows.
    lastFollowKey.current = followKey;
    if (rose) return scroller.followAddition();
  }, [followKey, scroller]);

  // Used both as padding and as scroll padding, so a row scrolled into view stops clear of the
  // header and the dock, just as the first and last rows do at rest.
  const padding = `${headerHeight + spacing.sm}px 0 ${spacing.sm + dockInset}px`;
  return (
    <ViewportScrollView
      ref={viewport}
      className={styles.list}
      style={{ scrollPadding: padding }}
      testID={testID}
      onKeyDown={turnPageOfMessages}
      onViewportHeight={scroller.viewportChanged}
    >
      <div ref={content} className={styles.content} style={{ padding }}>
        <FocusAnchorContext value={scroller.anchor}>
          <MessageBodyToggleContext value={scroller.bodyToggled}>
            <EnterView reduceMotion={reduceMotion}>{children}</EnterView>
          </MessageBodyToggleContext>
        </FocusAnchorContext>
        <div className={styles.room} data-testid="thought-focus-context-room" />
      </div>
    </ViewportScrollView>
  );
}
