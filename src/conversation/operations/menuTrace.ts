/*
 * Writes the geometry of a message menu's cycle, and of the keyboard around it, into the trace.
 * Opening a menu measures the bubble at once and starts a chain of samples; closing ends the chain
 * and leaves one last measurement to the next frame, unless `settle` is called sooner. Apart from
 * that, `traceKeyboard` records a change when it happens and once more after it has had time to
 * settle. Whether tracing is on is asked along the way, so it can be switched during a cycle.
 */
import { isGeometryTraceEnabled, KEYBOARD_METRIC_REASON, traceGeometry } from "@/diagnostics/geometryTrace";
import { together } from "@/lib/listen";
import { appState } from "@/platform/appState";
import { nextFrame } from "@/platform/idle";
import { keyboard } from "@/platform/keyboard/keyboard";
import { systemTimers } from "@/platform/timers";
import { frameSize, type Rect, safeAreaInsets } from "@/platform/window";
import type { TimelineProbe } from "../cell/contexts";

const SAMPLE_EVERY_MS = 100;
const KEYBOARD_SETTLES_MS = 400;

/** A trace record holds numbers only, so it has the index of the anchor's state in this list. */
const ANCHOR_STATES = ["none", "pending", "settled", "cancelled"];

/**
 * Has no entry for "start", "frame" and "end", so these have to be filtered out before a lookup.
 */
const KEYBOARD_RECORDS = {
  willShow: "keyboard_will_show",
  didShow: "keyboard_did_show",
  willHide: "keyboard_will_hide",
  didHide: "keyboard_did_hide",
  willChangeFrame: "keyboard_will_change_frame",
} as const;

/** The last measured heights of the screen's parts. */
export interface ScreenHeights {
  viewportHeight(): number;
  dockHeight(): number;
}

const windowHeight = () => frameSize.getSnapshot().height;
/**
 * An unknown visibility counts as hidden, which gives the record a definite value.
 */
const keyboardVisible = () => keyboard.isVisible() ?? false;

/** Writes a message menu's cycle into the geometry trace. While that is off it measures nothing. */
export function createMenuTrace(heights: ScreenHeights) {
  let probe: TimelineProbe | null = null;
  // Kept after the menu closes, because the closing and the settled record still measure with it.
  let measureBubble: (() => Rect | null) | undefined;
  let stopSampling = () => {};
  let cancelFrame: (() => void) | null = null;

  // The check comes first, so that with the trace off neither the list nor the bubble is measured.
  function record(event: string): void {
    if (!isGeometryTraceEnabled()) return;
    const list = probe?.();
    // Only events that begin with "bubble_" measure the bubble; for the menu events `windowY`
    // stays undefined. Without a probe the list's values are undefined as well. An anchor that is
    // "settled" is written as 2.
    traceGeometry(event, {
      window: windowHeight(),
      safeBottom: safeAreaInsets.getSnapshot().bottom,
      viewport: heights.viewportHeight(),
      dock: heights.dockHeight(),
      keyboard: keyboard.height(),
      keyboardVisible: keyboardVisible(),
      offsetY: list?.offsetY,
      contentHeight: list?.contentHeight,
      following: list?.following,
      anchor: list && ANCHOR_STATES.indexOf(list.anchor),
      listHeight: list?.viewportHeight,
      windowY: event.startsWith("bubble_") && measureBubble ? measureBubble()?.y : undefined,
    });
  }

  // Each sample arms the next, and `stopSampling` is replaced each time so that it stops the
  // latest timer. If the trace is switched off, the chain ends at its next turn.
  function sampleSoon(): void {
    if (!isGeometryTraceEnabled()) return;
    stopSampling = systemTimers.after(SAMPLE_EVERY_MS, () => {
      record("bubble_sample");
      sampleSoon();
    });
  }

  function cancel(): void {
    stopSampling();
    cancelFrame?.();
    cancelFrame = null;
  }

  /** Ends a closed cycle now, before a chosen action moves anything. */
  function settle(): void {
    // A waiting frame means that a closed cycle hasn't been settled yet. An action chosen while
    // the menu is still open therefore records nothing here.
    if (!cancelFrame) return;
    // Clears the waiting frame before recording, so a cycle settles once, whether the frame or the
    // action comes first.
    cancel();
    record("bubble_settled");
  }

  return {
    open(measure: typeof measureBubble) {
      // Drops a settling still waiting from the previous menu, which would otherwise measure the
      // new bubble.
      cancel();
      measureBubble = measure;
      record("menu_open");
      record("bubble_open");
      sampleSoon();
    },
    close() {
      // Comes before the records, so that no sample follows the closing one.
      stopSampling();
      record("menu_close");
      record("bubble_close");
      if (isGeometryTraceEnabled()) cancelFrame = nextFrame(settle);
    },
    settle,
    cancel,
    setProbe(registered: TimelineProbe | null) {
      probe = registered;
    },
  };
}

/** Writes every change of the keyboard and of the app's state into the trace, until the returned function is called. */
export function traceKeyboard(isMenuOpen: () => boolean): () => void {
  // Holds the cancel functions of the settling timers still running. It is read only at the stop,
  // so it covers those added until then.
  const waiting = new Set<() => void>();

  // Records the same reason twice, at once and after 400 ms. A further change within that time
  // doesn't cancel the first wait, so each gets its own settled record.
  function sample(reason: number): void {
    if (!isGeometryTraceEnabled()) return;
    const record = (settled: boolean) =>
      traceGeometry("keyboard_metrics", {
        height: keyboard.height(),
        visible: keyboardVisible(),
        settled,
        reason,
      });
    record(false);
    const cancel = systemTimers.after(KEYBOARD_SETTLES_MS, () => {
      waiting.delete(cancel);
      record(true);
    });
    waiting.add(cancel);
  }

  return together(
    keyboard.subscribe((event) => {
      const { type, height } = event;
      if (!isGeometryTraceEnabled() || type === "start" || type === "frame" || type === "end") return;
      // Events with a duration announce a movement, so they get the place it starts from. In a
      // window 844 high, a keyboard rising from 0 to 300 starts at 844 and ends at 544. The others
      // get -1 and 0.
      const moves = "durationMs" in event;
      traceGeometry(KEYBOARD_RECORDS[type], {
        height,
        screenY: windowHeight() - height,
        startY: moves ? windowHeight() - keyboard.liveHeight.getSnapshot() : -1,
        duration: moves ? event.durationMs : 0,
        menuOpen: isMenuOpen(),
      });
      sample(KEYBOARD_METRIC_REASON[type]);
    }),
    appState.subscribe(() => {
      const active = appState.getSnapshot() === "active";
      traceGeometry("app_state", { active });
      sample(active ? KEYBOARD_METRIC_REASON.appActive : KEYBOARD_METRIC_REASON.appBackground);
    }),
    () => together(...waiting)(),
  );
}
