/*
 * Puts the timeline, backdrop, header, floating copy and dock together and moves them through one
 * focus. Opening measures the message, marks the draft as a reply or continuation, starts the
 * motion and focuses the field. Every way out goes through finishFocus, which removes that mark,
 * saves and starts the way back. The draft session owns the text and useThoughtFocusLab the phase,
 * target and progress, so this component keeps just the outcome and the field's readout. The
 * target outlasts the active state, because the copy still has to travel home.
 */
import { useRef, useState } from "react";
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { classes } from "@/design/css";
import { Icon } from "@/design/icons/Icon";
import { keepTextFocus } from "@/design/layers/keepTextFocus";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { useTheme } from "@/design/theme/useTheme";
import { useBackHandler } from "@/design/useBackHandler";
import { useLaidOutHeight } from "@/design/useLaidOutHeight";
import { useReduceTransparency } from "@/design/useReduceTransparency";
import { useStore } from "@/lib/useStore";
import { measureInFrame } from "@/platform/measure";
import { frameSize, safeAreaInsets } from "@/platform/window";
import { useRouter } from "@/shell/navigation/navigation";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { useOwnSession } from "../memoryDrafts";
import { useLabLanguage } from "../useLabLanguage";
import { FloatingLabContext } from "./FloatingLabContext";
import { createThoughtFocusLabDrafts, type FocusLabTarget, THOUGHT_FOCUS_LAB_ID } from "./focusLabModel";
import { LabDock } from "./LabDock";
import { LabTimeline } from "./LabTimeline";
import styles from "./ThoughtFocusComposerLab.module.css";
import { keyboardOffset, useThoughtFocusLab } from "./useThoughtFocusLab";

/** Rehearses the composer's way into a reply or a continuation, on a fictional conversation that fills the frame. */
export function ThoughtFocusComposerLab() {
  const router = useRouter();
  const { strings } = useAppLanguage();
  const pick = useLabLanguage();
  const { mode } = useTheme();
  const opaque = useReduceTransparency();
  const { snapshot, session } = useOwnSession(createThoughtFocusLabDrafts, THOUGHT_FOCUS_LAB_ID);
  const { state, progress, open, close } = useThoughtFocusLab();
  const { phase, target } = state;
  // False on the way back although the target is still set. The backdrop and the dock's button
  // stop reacting then, while the floating copy stays drawn.
  const active = target !== null && phase !== "leaving";
  // The outcome is displayed once the target is gone, and is cleared when the next focus opens.
  const [result, setResult] = useState<"done" | "cancel" | null>(null);
  const [editing, setEditing] = useState(false);
  // Start and end of the selection as text, such as 3:3 for a bare cursor after the third
  // character.
  const [selection, setSelection] = useState("0:0");

  const header = useRef<HTMLElement>(null);
  const surface = useRef<HTMLDivElement>(null);
  const field = useRef<HTMLTextAreaElement>(null);
  const { width, height: canvasHeight } = useStore(frameSize);
  const insets = useStore(safeAreaInsets);
  // Keeps at least 8 px below the dock: an inset of 0 gives 8 and one of 34 stays 34.
  const bottomInset = Math.max(8, insets.bottom);
  // Before the first layout a header of 64 px below the top inset is assumed, the same figure that
  // the dock's room uses.
  const headerBottom = useLaidOutHeight(header) ?? insets.top + 64;
  // Measured on the dock's surface, so it grows with the field and feeds both the timeline's
  // spacer and the floating copy's layout.
  const composerHeight = useLaidOutHeight(surface) ?? 60;
  // Until then no focus can be opened, because the session's saved draft isn't there yet.
  const ready = snapshot.hydration === "hydrated";
  const label =
    target?.kind === "reply"
      ? pick("Respondendo", "Replying")
      : pick("Continuando daqui", "Continuing from here");

  // The order matters: the bubble is measured and the keyboard's offset stored before the field is
  // focused, since focusing may raise the keyboard and move things.
  function openFocusFrom(message: Pick<FocusLabTarget, "id" | "text" | "kind">, bubble: HTMLElement | null) {
    const origin = measureInFrame(bubble);
    // Does nothing during another focus or its way back, before the draft is ready, or when the
    // bubble has no size, as the copy would have no frame to start from.
    if (phase !== "dock" || !ready || !origin?.width || !origin.height) return;
    if (message.kind === "reply") session.beginReply(message.id);
    else session.beginContinue(message.id);
    setResult(null);
    // Stores the keyboard and composer as they are now. The timeline later holds its spacer to
    // this keyboard offset.
    open({ ...message, origin, atEntry: { keyboard: keyboardOffset(), composer: composerHeight } });
    field.current?.focus();
  }

  // Both outcomes treat the draft alike and leave its text in place; the argument only decides
  // which message appears afterwards.
  function finishFocus(how: "done" | "cancel") {
    // Ignores a second press while the focus is already leaving, so the outcome and the motion are
    // set once.
    if (!active) return;
    // Both marks are cancelled without asking which kind was open.
    session.cancelReply();
    session.cancelContinue();
    // The way back doesn't wait for the save.
    void session.flush();
    setResult(how);
    close();
  }
  const showSelection = (input: HTMLTextAreaElement) =>
    setSelection(`${input.selectionStart}:${input.selectionEnd}`);
  const cancel = () => finishFocus("cancel");
  // Stays on until the target is gone. During the way back cancel does nothing, so a back press
  // then doesn't leave the lab.
  useBackHandler(target !== null, cancel);

  return (
    <main className="fill" data-testid="thought-focus-lab">
      <LabTimeline
        target={target}
        progress={progress}
        dockHeight={composerHeight + bottomInset}
        ready={ready}
        onOpen={openFocusFrom}
        onOpenKeyboard={() => field.current?.focus()}
      />
      {target && (
        <div
          ref={animatedStyle([progress], () => ({ opacity: progress.get() }))}
          aria-hidden
          inert={!active}
          className={classes("fill", opaque ? styles.opaque : styles[mode])}
          data-testid="thought-focus-backdrop"
        >
          <div
            aria-hidden
            className="fill"
            onMouseDown={keepTextFocus}
            onClick={cancel}
            data-testid="thought-focus-outside"
          />
        </div>
      )}
      <header ref={header} className={styles.header}>
        <Pressable
          label={strings.back}
          className={styles.square}
          testID="thought-focus-back"
          onPress={() => (target ? cancel() : router.back())}
        >
          <Icon name="back" />
        </Pressable>
        <div>
          <Text as="h1" variant="headline">
            {pick("Ideias em conversa", "Ideas in conversation")}
          </Text>
          <Text as="p" variant="caption" color="textSecondary" testID="thought-focus-state">
            {[phase, snapshot.mode, snapshot.text.length, editing ? "cursor" : "idle", selection].join(" · ")}
          </Text>
        </div>
        {target && (
          <Pressable
            label={pick("Cancelar foco e preservar texto", "Cancel focus and keep text")}
            className={styles.square}
            testID="thought-focus-cancel"
            onPress={cancel}
          >
            <Icon name="close" />
          </Pressable>
        )}
      </header>
      {result && !target && (
        <Text as="p" role="status" variant="footnote" className={styles.result} testID="thought-focus-result">
          {result === "done" ? pick("Concluído", "Done") : pick("Cancelado", "Cancelled")} ·{" "}
          {pick("texto preservado", "text preserved")}
        </Text>
      )}
      {target && (
        <FloatingLabContext
          target={target}
          progress={progress}
          layout={{ canvasHeight, bottomInset, headerBottom, composerHeight }}
          windowWidth={width}
          label={label}
        />
      )}
      <LabDock
        target={target}
        active={active}
        label={label}
        progress={progress}
        bottomInset={bottomInset}
        room={canvasHeight - insets.top - 64}
        fieldRef={field}
        surfaceRef={surface}
        field={{
          value: snapshot.text,
          // The destructured target is the textarea and hides the focus target of the same name
          // within this handler.
          onChange: ({ target }) => {
            session.setText(target.value);
            // Text that comes without a key, as a soft keyboard's does, brings no select event.
            showSelection(target);
          },
          // Feeds the cursor or idle word in the header's state line and has no effect on the
          // focus itself.
          onFocus: () => setEditing(true),
          onBlur: () => setEditing(false),
          onSelect: ({ currentTarget }) => showSelection(currentTarget),
        }}
        onDone={() => finishFocus("done")}
      />
    </main>
  );
}
