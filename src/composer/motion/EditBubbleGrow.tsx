/*
 * Sets the outer box's inline height from an animated value that follows the measured height of
 * the inner column, while the bubble is active, doesn't fill its space and motion isn't reduced.
 * The size observer starts each run and the subscription writes the value to the box, so no React
 * render is needed per step. Once easing ends, the inline height is removed and the style sheet
 * decides again.
 */
import { type ReactNode, useLayoutEffect, useRef } from "react";
import { easeOutCubic } from "@/design/animation/curves";
import { useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { classes } from "@/design/css";
import { useReduceMotion } from "@/design/useReduceMotion";
import { together } from "@/lib/listen";
import { observeSize } from "@/platform/measure";
import styles from "./growth.module.css";

const GROW_MS = 180;

interface EditBubbleGrowProps {
  active: boolean;
  /** Takes all the space it is given. */
  fill: boolean;
  children: ReactNode;
}

/** While active, eases its height after that of the field inside, which alone knows what its marks need. */
export function EditBubbleGrow({ active, fill, children }: EditBubbleGrowProps) {
  const outer = useRef<HTMLDivElement>(null);
  const height = useAnimatedValue(0);
  const eases = !useReduceMotion() && active && !fill;

  useLayoutEffect(() => {
    const box = outer.current;
    const content = box?.firstElementChild;
    if (!eases || !box || !content) return;
    // The first measurement gets a duration of 0, so the box takes the field's height at once
    // instead of growing from 0. A later change, say from 40 to 62, eases over 180 ms.
    let measured = false;
    return together(
      observeSize(content, (size) => {
        height.timing(size.height, { duration: measured ? GROW_MS : 0, easing: easeOutCubic });
        measured = true;
      }),
      height.subscribe(() => {
        box.style.height = `${height.get()}px`;
      }),
      () => {
        // The style is cleared after the reset: a subscription that still listened would otherwise
        // leave "0px" on the box and hide the field.
        height.set(0);
        box.style.height = "";
      },
    );
  }, [eases, height]);

  return (
    <div ref={outer} className={classes(eases && styles.eased, fill && styles.fill)}>
      <div className={classes(styles.column, fill && styles.fill)}>{children}</div>
    </div>
  );
}
