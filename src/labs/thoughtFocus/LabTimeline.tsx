/*
 * Shows a scripted conversation in which one message can be selected and then replied to or
 * continued. The selection is local state, while opening a focus is left to the parent, which gets
 * the message and its element to measure. Once there is a target, the whole timeline is inert and
 * the message fades as its floating copy takes over. A spacer at the end keeps the content clear
 * of the composer and the keyboard.
 */
import { useRef, useState } from "react";
import type { AnimatedValue } from "@/design/animation/animatedValue";
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { Pressable, type PressableProps } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { keyboard } from "@/platform/keyboard/keyboard";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { useLabLanguage } from "../useLabLanguage";
import { type FocusLabTarget, LAB_MESSAGES } from "./focusLabModel";
import styles from "./ThoughtFocusComposerLab.module.css";
import { keyboardOffset } from "./useThoughtFocusLab";

interface LabTimelineProps {
  target: FocusLabTarget | null;
  progress: AnimatedValue;
  /** The height that the composer takes at rest. */
  dockHeight: number;
  /** The session has loaded its draft. */
  ready: boolean;
  /**
   * The element may be null, and the receiver has to cope with that, since it measures the place
   * from which the copy starts.
   */
  onOpen(message: Pick<FocusLabTarget, "id" | "text" | "kind">, bubble: HTMLElement | null): void;
  onOpenKeyboard(): void;
}

/**
 * The class comes after the spread, so a className passed in is overridden.
 */
const TextButton = (props: PressableProps) => <Pressable {...props} className={styles.textButton} />;

/**
 * Takes these three members from the timeline's props, so the timeline can hand them on unchanged
 * through its shared rest.
 */
interface LabBubbleProps extends Pick<LabTimelineProps, "progress" | "ready" | "onOpen"> {
  id: string;
  text: string;
  selected: boolean;
  /** Its copy floats in its place. */
  hidden: boolean;
  onPress(): void;
}

/**
 * Press and long press both select. The reply and continue buttons appear under the selected
 * message and stay disabled until the draft has loaded.
 */
function LabBubble({ id, text, selected, hidden, progress, ready, onPress, onOpen }: LabBubbleProps) {
  const { strings } = useAppLanguage();
  // Refers to the bubble itself, not the row around it, so the copy starts from the bubble's own
  // frame.
  const bubble = useRef<HTMLElement>(null);
  return (
    <>
      <div
        ref={animatedStyle([progress], () => ({ opacity: hidden ? 1 - progress.get() : 1 }))}
        className={styles.message}
      >
        <Pressable
          ref={bubble}
          aria-pressed={selected}
          className={styles.bubble}
          testID={`thought-focus-message-${id}`}
          onPress={onPress}
          onLongPress={onPress}
        >
          {text}
        </Pressable>
      </div>
      {selected && (
        <div className={styles.message}>
          {(["reply", "continue"] as const).map((kind) => (
            <TextButton
              key={kind}
              disabled={!ready}
              testID={`thought-focus-${kind}`}
              onPress={() => onOpen({ id, text, kind }, bubble.current)}
            >
              {strings[kind]}
            </TextButton>
          ))}
        </div>
      )}
    </>
  );
}

/** The fictional conversation. In a focus it keeps the keyboard's height of the opening. */
export function LabTimeline({ target, dockHeight, onOpenKeyboard, ...shared }: LabTimelineProps) {
  const pick = useLabLanguage();
  // Pressing a message selects it but never clears the selection, so its buttons are still there
  // after a focus ends.
  const [selectedId, select] = useState<string | null>(null);
  const { progress } = shared;
  // Blends the live keyboard offset with the one stored on entry. Take a dock of 94 and an entry
  // offset of -300, with the keyboard now closed: at progress 1 the height is 94 + 24 + 300 = 418,
  // at 0.5 it is 268 and at 0 it is 118. In a full focus the keyboard can therefore move without
  // shifting the conversation behind it.
  const spacer = animatedStyle([progress, keyboard.liveHeight], () => {
    const offset = keyboardOffset() * (1 - progress.get()) + (target?.atEntry.keyboard ?? 0) * progress.get();
    return { height: `${dockHeight + 24 + Math.max(0, -offset)}px` };
  });
  return (
    <div className="fill" inert={target !== null} data-testid="thought-focus-background">
      <div className={styles.timeline} data-testid="thought-focus-timeline">
        <Text as="p" variant="caption" color="textSecondary" className={styles.first}>
          Lab · {pick("Conversa fictícia", "Fictional conversation")}
        </Text>
        <Text as="p" variant="callout" color="textSecondary">
          {pick(
            "Escreva no Composer e selecione uma mensagem para responder ou continuar.",
            "Type in the Composer and select a message to reply or continue.",
          )}
        </Text>
        {LAB_MESSAGES.map(({ id, pt, en }) => (
          <LabBubble
            key={id}
            {...shared}
            id={id}
            text={pick(pt, en)}
            selected={id === selectedId}
            hidden={id === target?.id}
            onPress={() => select(id)}
          />
        ))}
        <div>
          <TextButton onPress={onOpenKeyboard}>{pick("Abrir teclado", "Open keyboard")}</TextButton>
          <TextButton onPress={() => keyboard.dismiss()}>
            {pick("Fechar teclado", "Close keyboard")}
          </TextButton>
        </div>
        <div ref={spacer} />
      </div>
    </div>
  );
}
