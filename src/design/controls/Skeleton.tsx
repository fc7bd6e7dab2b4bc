/*
 * Draws an empty box in the size of the awaited content, hidden from screen readers and still when
 * motion is reduced.
 */
import { classes, css, type StyleFragment } from "../css";
import { useReduceMotion } from "../useReduceMotion";
import styles from "./Skeleton.module.css";

interface SkeletonProps {
  width?: number | `${number}%`;
  height: number;
  radius?: number;
  /**
   * Merged last, so it can override the width, the height and the radius.
   */
  style?: StyleFragment;
}

/** The pulsing placeholder of content that is still loading. */
export function Skeleton({ width = "100%", height, radius = 6, style }: SkeletonProps) {
  const pulses = !useReduceMotion();
  return (
    <span
      aria-hidden="true"
      className={classes(styles.skeleton, "continuous-corners", pulses && styles.pulses)}
      style={css({ width, height, borderRadius: radius }, style)}
    />
  );
}
