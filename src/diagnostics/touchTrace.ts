/*
 * Turns raw touches into one readable line for each gesture, prints it and keeps the last twelve
 * in a store that a view can follow. The recorder holds the one open gesture in its closure: a
 * start opens it, moves update it, and the last lift or a cancel closes it and writes the line.
 * The switch is separate state, shared by all recorders.
 */
import { createStore, type Store } from "@/lib/store";
import type { TouchObserver } from "@/platform/input/touches";
import type { Point } from "@/platform/measure";
import { diagnosticsBlocked } from "./access";

const LINES_KEPT = 12;

interface TouchTraceState {
  enabled: boolean;
  /** One for each finished gesture, oldest first. */
  lines: readonly string[];
}

const state = createStore<TouchTraceState>({ enabled: false, lines: [] });

export const touchTrace: Store<TouchTraceState> = state;

/** Switches the trace and empties its lines. Answers whether it is on now; false where diagnostics are blocked. */
export function toggleTouchTrace(): boolean {
  if (diagnosticsBlocked()) return false;
  const enabled = !state.getSnapshot().enabled;
  state.set({ enabled, lines: [] });
  return enabled;
}

function writeLine(line: string): void {
  console.log(`[touch-trace] ${line}`);
  const { enabled, lines } = state.getSnapshot();
  state.set({ enabled, lines: [...lines, line].slice(-LINES_KEPT) });
}

/** Makes one line of each gesture, from its first finger down to its last one up. */
export function createGestureRecorder(now: () => number): Required<TouchObserver> {
  let count = 0;
  let open: { startedAt: number; from: Point; last: Point; moves: number; fingers: number } | null = null;

  function close(kind: "END" | "CANCEL", lifted: Point | undefined): void {
    if (!open) return;
    const { startedAt, from, last, moves, fingers } = open;
    // The gesture is given up before its line is written, so a second end or cancel finds nothing
    // open and writes nothing.
    open = null;
    const to = lifted ?? last;
    // The distances are taken before rounding. From 200.5 to 180 gives dx=-20 beside a printed
    // start of 201.
    const [ms, x, y, dx, dy] = [now() - startedAt, from.x, from.y, to.x - from.x, to.y - from.y].map(
      Math.round,
    );
    writeLine(
      `#${count} ${kind} ${ms}ms from(${x},${y}) dx=${dx} dy=${dy} moves=${moves} fingers=${fingers}`,
    );
  }

  return {
    onStart({ touches, changed }) {
      const first = touches[0] ?? changed[0];
      if (!first) return;
      // A further finger joins the open gesture and raises its finger count. A start with a single
      // touch begins a new gesture under the next number.
      if (open && touches.length > 1) {
        open.fingers = Math.max(open.fingers, touches.length);
      } else {
        count++;
        open = { startedAt: now(), from: first, last: first, moves: 0, fingers: touches.length };
      }
    },
    onMove({ touches }) {
      if (!open || !touches[0]) return;
      open.moves++;
      open.last = touches[0];
      open.fingers = Math.max(open.fingers, touches.length);
    },
    onEnd({ touches, changed }) {
      // While other fingers are still down the gesture goes on. The last one to lift gives the end
      // point.
      if (touches.length === 0) close("END", changed[0]);
    },
    onCancel: ({ changed }) => close("CANCEL", changed[0]),
  };
}
