import { together } from "@/lib/listen";
import { beginInteraction, nextFrame } from "@/platform/idle";
import type { Router } from "@/platform/routing/router";
import { systemTimers } from "@/platform/timers";

/** For a start that draws no list: a hidden page, a notebook that doesn't open. */
const LONGEST_HOLD_MS = 5000;

let endHold = () => {};

/**
 * A page that waits for the worker counts as idle, so whatever is put off "until idle" would run ahead of the
 * list, on the page and in the worker's queue. A start on the home holds all of that back until the rows show.
 */
export function holdIdleWorkForFirstRows(router: Pick<Router, "state">): void {
  const atHome = () => router.state.getSnapshot().top.pathname === "/";
  if (!atHome()) return;
  endHold = together(
    beginInteraction(),
    router.state.subscribe(() => atHome() || endHold()),
    systemTimers.after(LONGEST_HOLD_MS, () => endHold()),
  );
}

/** The list has its answer. It measures itself in one frame and shows its rows in the next. */
export function releaseIdleWork(): void {
  nextFrame(() => nextFrame(endHold));
}
