/*
 * Draws the lab's composer: a caption, a text field and a button that ends the focus. The text and
 * its handlers belong to the parent, which passes them in as field props along with the refs.
 * Position and margins follow progress and the live keyboard height without a render, while the
 * field's maximum height is worked out on render from the space left. Two flags steer the look,
 * since a leaving focus still has a target but is no longer active.
 */
import type { Ref, TextareaHTMLAttributes } from "react";
import { getComposerMaxInputHeight } from "@/composer/inputHeights";
import type { AnimatedValue } from "@/design/animation/animatedValue";
import { animatedStyle, translateY } from "@/design/animation/useAnimatedValue";
import { Icon } from "@/design/icons/Icon";
import { Pressable } from "@/design/Pressable";
import { useKeyboardHeight } from "@/design/panes/useKeyboardHeight";
import { Text } from "@/design/Text";
import { useStore } from "@/lib/useStore";
import { keyboard } from "@/platform/keyboard/keyboard";
import { fontScale } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { useLabLanguage } from "../useLabLanguage";
import { FOCUS_LAB_LIFT, type FocusLabTarget } from "./focusLabModel";
import styles from "./ThoughtFocusComposerLab.module.css";
import { keyboardOffset } from "./useThoughtFocusLab";

/** What stays free for the floating copy, however high the field grows. */
const CONTEXT_ROOM = 112;

interface LabDockProps {
  target: FocusLabTarget | null;
  /** There is a target, and it isn't leaving. */
  active: boolean;
  label: string;
  progress: AnimatedValue;
  bottomInset: number;
  /** The canvas's height below the header. */
  room: number;
  /**
   * Spread onto the textarea first, so the dock's own ref, label, placeholder and height take
   * precedence.
   */
  field: TextareaHTMLAttributes<HTMLTextAreaElement>;
  fieldRef: Ref<HTMLTextAreaElement>;
  /**
   * Attached to the row around the field, without the caption, so the height measured through it
   * leaves the caption out.
   */
  surfaceRef: Ref<HTMLDivElement>;
  onDone(): void;
}

/** The lab's composer, which follows the keyboard and rises in a focus. */
export function LabDock({
  target,
  active,
  label,
  progress,
  bottomInset,
  room,
  field,
  fieldRef,
  surfaceRef,
  onDone,
}: LabDockProps) {
  const { strings } = useAppLanguage();
  const pick = useLabLanguage();
  // Starts from the canvas below the header and takes off the keyboard, the inset, the lift and
  // the room for the floating copy. It can turn negative on a small screen.
  const free = room - useKeyboardHeight() - bottomInset - FOCUS_LAB_LIFT - CONTEXT_ROOM;
  // With 30 px free the field still gets 44, and with plenty free it stops at the limit for the
  // font scale.
  const maxHeight = Math.min(getComposerMaxInputHeight(useStore(fontScale)), Math.max(44, free));
  // The keyboard's offset is negative while it is up. With an inset of 34 and a keyboard of 300,
  // the shift is -300 + 34 - 8 = -274, which puts the dock 308 px from the bottom. With the
  // keyboard down the sum is 26, and the minimum with 0 keeps the dock in place. In a full focus
  // the side margins grow from 16 to 20 px.
  const moves = animatedStyle([progress, keyboard.liveHeight], () => ({
    bottom: `${bottomInset}px`,
    marginInline: `${16 + 4 * progress.get()}px`,
    // The keyboard first covers the inset, and then the dock stays 8 px above it.
    transform: translateY(Math.min(0, keyboardOffset() + bottomInset - 8) - progress.get() * FOCUS_LAB_LIFT),
    "--progress": progress.get(),
  }));
  // Without a target this falls to the continue text, which does no harm because it is used only
  // while active.
  const focusPlaceholder = target?.kind === "reply" ? strings.replyPlaceholder : strings.continuePlaceholder;

  return (
    <div ref={moves} className={styles.dock} data-testid="thought-focus-composer">
      <Text aria-hidden variant="caption" color="textSecondary" className={styles.label}>
        {label}
      </Text>
      <div ref={surfaceRef} className={styles.surface}>
        <span aria-hidden className={styles.square}>
          <Icon name={target ? "back" : "plus"} />
        </span>
        <textarea
          {...field}
          ref={fieldRef}
          rows={1}
          aria-label={active ? label : strings.message}
          placeholder={active ? focusPlaceholder : strings.messagePlaceholder}
          className={styles.field}
          style={{ maxHeight }}
          data-testid="thought-focus-input"
        />
        <Pressable
          label={pick("Concluir foco e preservar texto", "Finish focus and keep text")}
          disabled={!active}
          className={styles.square}
          testID="thought-focus-done"
          onPress={onDone}
        >
          <Icon name="check" color="var(--color-accent)" />
        </Pressable>
      </div>
    </div>
  );
}
