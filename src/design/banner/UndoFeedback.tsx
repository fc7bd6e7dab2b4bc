import { type RefObject, useEffect, useRef, useState } from "react";
import { listen } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { announce } from "@/platform/announce";
import { focusedElement } from "@/platform/input/focus";
import { attachPan } from "@/platform/input/gestures";
import { keysLead } from "@/platform/input/whoLeads";
import { systemTimers } from "@/platform/timers";
import { joinSentences, withOneFullStop } from "@/strings/template";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { animatedStyle, translateY } from "../animation/useAnimatedValue";
import { classes } from "../css";
import { feelSuccess, feelTap } from "../haptics";
import { useReduceMotion } from "../useReduceMotion";
import { BannerCard, type BannerContent } from "./BannerCard";
import { swipeOutcome } from "./bannerSwipe";
import { isDayLong } from "./banners";
import { useLastingBannerEdge } from "./lastingBanner";
import styles from "./UndoFeedback.module.css";
import { useBannerHold } from "./useBannerHold";
import { useBannerMotion } from "./useBannerMotion";
import { useBannerTop } from "./useBannerTop";

const SWIPE_START = 6;
/** On a button, where a finger that slips a little still presses. */
const SWIPE_START_ON_BUTTON = 16;
/** By keys, or by ear, the way to "Undo" leads past all that stands before it. */
const LONG_WAY_MS = 20_000;

/** Returns a function that gives the focus back to where it came into the card from; call it before the buttons go. */
function useFocusReturn(card: RefObject<HTMLElement | null>): () => void {
  const origin = useRef<HTMLElement | null>(null);
  useEffect(
    () =>
      listen<FocusEvent>(card.current, "focusin", ({ relatedTarget }) => {
        const from = relatedTarget as HTMLElement | null;
        if (!card.current?.contains(from)) origin.current = from;
      }),
    [card],
  );
  return useLatestCallback(() => {
    if (card.current?.contains(focusedElement())) origin.current?.focus({ preventScroll: true });
  });
}

export interface UndoFeedbackProps extends BannerContent {
  /** How long the banner stays once nothing holds it. With an undo, it stays longer after a press without a pointer. */
  lifetimeMs: number;
  outlivesScreen?: boolean;
  onUndo: () => void;
  /** Called at most once, when the banner has gone. A new function restarts the lifetime: keep it stable. */
  onDismiss: () => void;
}

/** Confirms an operation and offers its undo, at the top of the nearest positioned ancestor. */
export function UndoFeedback({
  lifetimeMs,
  outlivesScreen = false,
  onUndo,
  onDismiss,
  ...content
}: UndoFeedbackProps) {
  const { text, icon, undo } = content;
  const busy = content.busyLabel !== undefined;
  const offersUndo = undo !== undefined && !busy;
  const { strings } = useAppLanguage();
  const reduced = useReduceMotion();
  const card = useRef<HTMLDivElement>(null);
  const top = useBannerTop(card);
  useLastingBannerEdge(card, top, outlivesScreen, lifetimeMs);
  const [expanded, setExpanded] = useState(false);
  const held = useBannerHold(card, `${offersUndo} ${expanded}`);
  const { offset, dismiss, follow, settleBack } = useBannerMotion(reduced, onDismiss);
  const returnFocus = useFocusReturn(card);
  const close = useLatestCallback(() => {
    returnFocus();
    dismiss();
  });

  const [succeeded] = useState(icon === "check" || undo !== undefined);
  useEffect(() => (succeeded ? feelSuccess() : feelTap()), [succeeded]);

  const offer = undo && `${undo.label}\n${undo.hint}`;
  const offerName = undo?.title ?? strings.undoAvailable;
  useEffect(() => {
    if (!busy)
      announce(offer ? joinSentences(withOneFullStop(`${text}.`), withOneFullStop(`${offerName}.`)) : text);
  }, [busy, text, offer, offerName]);

  const paused = busy || held || expanded;
  const [byKeys] = useState(keysLead);
  const stays = offersUndo && byKeys ? Math.max(lifetimeMs, LONG_WAY_MS) : lifetimeMs;
  useEffect(() => {
    if (!paused) return systemTimers.after(stays, dismiss);
  }, [paused, stays, dismiss, onDismiss, reduced]);

  const release = useLatestCallback((dy: number) => {
    const outcome = swipeOutcome(dy, offersUndo);
    if (outcome === "dismiss") return dismiss();
    if (outcome === "expand") {
      feelTap();
      setExpanded(true);
    }
    settleBack();
  });
  useEffect(() => {
    if (!card.current) return;
    let start = SWIPE_START;
    return attachPan(card.current, {
      axis: "y",
      startDistance: SWIPE_START,
      accepts({ target }) {
        start = (target as Element).closest("button") ? SWIPE_START_ON_BUTTON : SWIPE_START;
        return true;
      },
      judge: ({ dy }, verdict) => (Math.abs(dy) > start ? verdict : "wait"),
      onMove: ({ dy }) => follow(dy),
      onEnd: ({ dy }) => release(dy),
      onCancel: settleBack,
    });
  }, [follow, release, settleBack]);

  // Expanded, and without buttons, it would stay for good: then Escape closes it from anywhere.
  const anywhere = expanded && !offersUndo;
  useEffect(() => {
    const element = card.current;
    return listen<KeyboardEvent>(anywhere ? element?.ownerDocument : element, "keydown", (event) => {
      if (event.key !== "Escape" || event.defaultPrevented || element?.closest("[inert]")) return;
      event.preventDefault();
      close();
    });
  }, [anywhere, close]);

  return (
    // A landmark of its own, because it stands beside the screens.
    <section
      aria-label={text}
      ref={animatedStyle([offset], () => ({ transform: translateY(offset.get()) }))}
      className={classes(styles.position, isDayLong(lifetimeMs) && styles.dayLong)}
      style={{ top }}
      data-testid="undo-feedback-position"
    >
      <BannerCard
        {...content}
        ref={card}
        expanded={expanded}
        onUndo={() => {
          feelTap();
          returnFocus();
          onUndo();
        }}
        onClose={() => {
          feelTap();
          close();
        }}
        onEscape={close}
      />
    </section>
  );
}
