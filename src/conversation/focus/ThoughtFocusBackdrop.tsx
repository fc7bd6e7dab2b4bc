import type { AnimatedValue } from "@/design/animation/animatedValue";
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { keepTextFocus } from "@/design/layers/keepTextFocus";
import styles from "./ThoughtFocusBackdrop.module.css";

interface ThoughtFocusBackdropProps {
  progress: AnimatedValue;
  /** How far the scrim reaches below its parent, so that it lies behind the composer's dock too. */
  dockExtent: AnimatedValue;
}

export function setFocusDockExtent(dockExtent: AnimatedValue, extent: number): void {
  dockExtent.set(extent);
}

/** The scrim between the conversation and the focus layer. It takes every press, and does nothing with it. */
export function ThoughtFocusBackdrop({ progress, dockExtent }: ThoughtFocusBackdropProps) {
  return (
    <div
      ref={animatedStyle([progress, dockExtent], () => ({
        opacity: progress.get(),
        bottom: `${-dockExtent.get()}px`,
      }))}
      className="fill"
      aria-hidden
      data-testid="thought-focus-backdrop"
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only keeps a press from taking the focus */}
      <div className={styles.outside} onMouseDown={keepTextFocus} data-testid="thought-focus-outside" />
    </div>
  );
}
