import { type ReactNode, useLayoutEffect } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import styles from "./states.module.css";

/** Fills the space and centres its children; `onReady` is told when it has been laid out. */
export function CenteredState({ children, onReady }: { children: ReactNode; onReady?: () => void }) {
  const ready = useLatestCallback(() => onReady?.());
  useLayoutEffect(() => void ready(), [ready]);
  return (
    <div className={styles.centered} data-testid="timeline-centered-state">
      {children}
    </div>
  );
}
