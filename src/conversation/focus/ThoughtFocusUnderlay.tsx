import type { ReactNode } from "react";
import { classes } from "@/design/css";
import { useReduceTransparency } from "@/design/useReduceTransparency";
import styles from "./ThoughtFocusUnderlay.module.css";

/** Holds the conversation, and blurs it while a focus layer lies over it. */
export function ThoughtFocusUnderlay({ active, children }: { active: boolean; children: ReactNode }) {
  const reduced = useReduceTransparency();
  return (
    <div
      className={classes(styles.content, active && !reduced && styles.blurred)}
      data-testid="thought-focus-underlay-content"
    >
      {children}
    </div>
  );
}
