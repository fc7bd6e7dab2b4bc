import { useEffect, useState } from "react";
import { extractLinks } from "@/domain";
import { createStore } from "@/lib/store";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { systemTimers } from "@/platform/timers";
import type { TimelineRow } from "./data/timelineRow";

const ROWS_IN_VIEW = 14;
const QUIET_MS = 80;
const LONGEST_MS = 420;

/** "revealed": the wait ended before the first render was reported, so the list fades in. */
type SettlingPhase = "settling" | "shown" | "revealed";

/** Whether the last rows hold pictures or links, which grow after they are drawn. */
function mayGrow(rows: readonly TimelineRow[]): boolean {
  return rows.slice(-ROWS_IN_VIEW).some((row) => row.assets?.length || extractLinks(row.text).length);
}

function createSettling(settles: boolean, onReady: () => void) {
  const phase = createStore<SettlingPhase>(settles ? "settling" : "shown");
  const isSettling = () => phase.getSnapshot() === "settling";
  let readyIsDue = false;
  let cancelQuiet = () => {};

  function end() {
    if (!isSettling()) return;
    phase.set(readyIsDue ? "shown" : "revealed");
    if (readyIsDue) onReady();
  }

  function onContentChange() {
    cancelQuiet();
    if (isSettling()) cancelQuiet = systemTimers.after(QUIET_MS, end);
  }

  return {
    phase,
    onContentChange,
    onFirstRender() {
      readyIsDue = true;
      if (isSettling()) onContentChange();
      else onReady();
    },
    start() {
      if (!isSettling()) return;
      const cancelLongest = systemTimers.after(LONGEST_MS, end);
      return () => {
        cancelLongest();
        cancelQuiet();
      };
    },
  };
}

/** Keeps a new list out of sight until its last rows have found their size, then calls `onReady`. */
export function useMediaSettling(rows: readonly TimelineRow[], hasTarget: boolean, onReady?: () => void) {
  const ready = useLatestCallback(() => onReady?.());
  const [settling] = useState(() => createSettling(!hasTarget && mayGrow(rows), ready));
  useEffect(() => settling.start(), [settling]);
  const phase = useStore(settling.phase);
  return { phase, onContentChange: settling.onContentChange, onFirstRender: settling.onFirstRender };
}
