/*
 * Looks through a geometry trace for moments at which the keyboard's reported state contradicts
 * itself. One finder replays the show and hide events in order and holds each settled metrics
 * sample against the last of them. The other needs no history and judges each spacer sample alone.
 * Both leave the records as they are and give at most one finding for a record.
 */
import { type GeometryTraceRecord, SPACER_SAMPLE_REASON } from "./geometryTrace";

export interface KeyboardDivergence {
  t: number;
  height: number;
  visible: boolean;
  /** A code of `KEYBOARD_METRIC_REASON`, or 0. */
  reason: number;
  kind: "stale_height" | "missing_height" | "lifecycle_mismatch";
}

export interface SpacerDivergence {
  t: number;
  kind: "fallback_after_hide" | "steady_without_keyboard";
  /** A code of `SPACER_SAMPLE_REASON`. */
  reason: number;
  amount: number;
}

type Lifecycle = "shown" | "hidden" | null;

function kindOf(height: number, visible: boolean, lifecycle: Lifecycle): KeyboardDivergence["kind"] | null {
  if (!visible && height > 0) return "stale_height";
  if (visible && height === 0) return "missing_height";
  // Only samples whose height agrees with their visibility get this far. An example is a visible
  // keyboard of 300 after a hide event. With no event yet, lifecycle is null and nothing
  // mismatches.
  const mismatch = (lifecycle === "hidden" && height > 0) || (lifecycle === "shown" && height === 0);
  return mismatch ? "lifecycle_mismatch" : null;
}

/** The settled samples whose height disagrees with the keyboard's visibility or with its last event. */
export function findKeyboardDivergences(records: readonly GeometryTraceRecord[]): KeyboardDivergence[] {
  const found: KeyboardDivergence[] = [];
  let lifecycle: Lifecycle = null;
  for (const { t, event, values } of records) {
    // This has to come before the filter below, which skips every event that isn't a metrics
    // sample.
    if (event === "keyboard_will_show" || event === "keyboard_did_show") lifecycle = "shown";
    if (event === "keyboard_will_hide" || event === "keyboard_did_hide") lifecycle = "hidden";
    const { settled, height, visible, reason } = values;
    if (event !== "keyboard_metrics" || settled !== true) continue;
    if (typeof height !== "number" || typeof visible !== "boolean") continue;
    const kind = kindOf(height, visible, lifecycle);
    if (kind) found.push({ t, height, visible, reason: typeof reason === "number" ? reason : 0, kind });
  }
  return found;
}

const isPositive = (value: unknown): value is number => typeof value === "number" && value > 0;

/** The samples in which the spacer still keeps room for a keyboard that is gone. */
export function findSpacerDivergences(records: readonly GeometryTraceRecord[]): SpacerDivergence[] {
  const { didHide, watchdog } = SPACER_SAMPLE_REASON;
  return records.flatMap(({ t, event, values }): SpacerDivergence[] => {
    const { reason, visible, fallback, phase, steady } = values;
    if (event !== "spacer_state" || visible !== false) return [];
    // A fallback is looked at first, so a watchdog sample with both a fallback and a steady amount
    // is reported once, as fallback_after_hide.
    if ((reason === didHide || reason === watchdog) && isPositive(fallback)) {
      return [{ t, kind: "fallback_after_hide", reason, amount: fallback }];
    }
    if (reason === watchdog && phase === 0 && isPositive(steady)) {
      return [{ t, kind: "steady_without_keyboard", reason, amount: steady }];
    }
    return [];
  });
}
