/*
 * Places the floating card and moves it with the keyboard. React sets only the resting gap; the
 * follower's height and progress drive transform and height through an animated style, so a moving
 * keyboard needs no render.
 */
import { type HTMLAttributes, type RefObject, useLayoutEffect } from "react";
import { animatedStyle, translateY } from "@/design/animation/useAnimatedValue";
import { classes } from "@/design/css";
import { floatingBottom } from "@/design/floatingBottom";
import { spacing } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import { frameSize, safeAreaInsets } from "@/platform/window";
import styles from "./HomeEntry.module.css";
import type { KeyboardFollower } from "./keyboardFollower";

const TOP_GAP = 12;
const WIDE_LEAST_HEIGHT = 280;
const WIDE_WINDOW_SHARE = 0.88;

interface EntryCardProps extends HTMLAttributes<HTMLDivElement> {
  ref: RefObject<HTMLDivElement | null>;
  follower: KeyboardFollower;
  open: boolean;
  /** It takes all the height that the keyboard leaves. */
  wide: boolean;
}

/** The floating card. It rests above the lower edge, or a little above the keyboard. */
export function EntryCard({ ref, follower, open, wide, ...card }: EntryCardProps) {
  const insets = useStore(safeAreaInsets);
  const windowHeight = useStore(frameSize, (size) => size.height);
  const restingGap = floatingBottom(insets.bottom, spacing.lg);

  useLayoutEffect(() => {
    const { height, progress } = follower;
    // The part of the resting gap that is given up as the keyboard rises. With a gap of 28 and a
    // lift of 20, a keyboard of 300 makes a rise of 280, and the card ends 308 above the window's
    // edge.
    const lift = Math.max(0, restingGap - spacing.sm);
    const attach = animatedStyle([height, progress], () => {
      const rise = height.get() - progress.get() * lift;
      // What is left between the risen card and the top inset, less 12. In a window of 800 without
      // insets, the same rise leaves 800 - 12 - 28 - 280 = 480.
      const room = windowHeight - insets.top - TOP_GAP - restingGap - rise;
      const wideHeight = Math.max(WIDE_LEAST_HEIGHT, Math.min(room, WIDE_WINDOW_SHARE * windowHeight));
      return {
        transform: translateY(-rise),
        height: wide ? `${wideHeight}px` : "",
        maxHeight: wide ? "" : `${room}px`,
      };
    });
    return attach(ref.current);
  }, [ref, follower, wide, windowHeight, insets.top, restingGap]);

  return (
    <div
      ref={ref}
      className={classes(styles.card, open && styles.open)}
      style={{ bottom: restingGap }}
      data-testid="home-entry"
      {...card}
    />
  );
}
