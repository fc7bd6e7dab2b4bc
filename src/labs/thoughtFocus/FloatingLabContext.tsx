/*
 * Places a copy of the chosen message between its spot in the conversation and the composer. On
 * every change of progress or keyboard height, floatingFrame works out the frame from the target's
 * origin and the current layout, and the style is written to the section directly.
 */
import { useRef } from "react";
import type { AnimatedValue } from "@/design/animation/animatedValue";
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { useLaidOutHeight } from "@/design/useLaidOutHeight";
import { keyboard } from "@/platform/keyboard/keyboard";
import { type FocusLabLayout, type FocusLabTarget, floatingFrame } from "./focusLabModel";
import styles from "./ThoughtFocusComposerLab.module.css";
import { keyboardOffset } from "./useThoughtFocusLab";

interface FloatingLabContextProps {
  target: FocusLabTarget;
  progress: AnimatedValue;
  layout: Omit<FocusLabLayout, "keyboardHeight" | "contextHeight">;
  windowWidth: number;
  label: string;
}

/** The copy of the message that floats from its place to just above the composer. */
export function FloatingLabContext({
  target,
  progress,
  layout,
  windowWidth,
  label,
}: FloatingLabContextProps) {
  // Measures the inner bubble, not the section, whose own maximum height is set by the animation.
  const content = useRef<HTMLDivElement>(null);
  // Until the bubble has been laid out, the original message's height stands in for it.
  const contextHeight = useLaidOutHeight(content) ?? target.origin.height;
  // The keyboard's offset is read inside the callback, so each update uses the current one.
  const moves = animatedStyle([progress, keyboard.liveHeight], () => {
    const now = { ...layout, contextHeight, keyboardHeight: keyboardOffset() };
    const { left, top, width, maxHeight } = floatingFrame(target, now, windowWidth, progress.get());
    return { left: `${left}px`, top: `${top}px`, width: `${width}px`, maxHeight: `${maxHeight}px` };
  });
  return (
    <section
      ref={moves}
      aria-label={`${label}: ${target.text}`}
      className={styles.context}
      data-testid="thought-focus-context"
    >
      <div ref={content} className={styles.bubble}>
        {target.text}
      </div>
    </section>
  );
}
