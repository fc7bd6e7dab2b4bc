/*
 * Tracks one video on its way into the floating window and back. A request starts it and `started`
 * makes it active; a failed start, or a stop while still playing, leads to a restoring phase that
 * `restored` ends. The state carries the item along, so the other code can read from it which
 * asset is floating.
 */
import type { Asset } from "@/repositories/client";

/** A video that the viewer hands over to the floating window. */
export interface PipItem {
  asset: Asset;
  uri: string;
  /** In seconds. */
  time: number;
  rate: number;
  muted: boolean;
}

/** A new key means a new hidden player. */
export type KeyedPipItem = PipItem & { key: number };

export type PipState =
  | { phase: "idle" }
  | { phase: "starting" | "active"; item: KeyedPipItem }
  | { phase: "restoring"; item: KeyedPipItem; time: number };

export type PipAction =
  | { type: "request"; item: PipItem }
  | { type: "started" | "restored" | "cancel" }
  | { type: "failed"; time?: number }
  | { type: "stopped"; playing: boolean; time: number };

export const PIP_IDLE: PipState = { phase: "idle" };

/**
 * Shared by the whole module and never reset, so asking twice for the same asset still gives two
 * keys. It also means that the reducer isn't pure: each run of a request uses up a key.
 */
let lastKey = 0;

/** An action that its phase doesn't expect answers the very same state. */
export function pipReducer(state: PipState, action: PipAction): PipState {
  switch (action.type) {
    case "request":
      // Accepted in every phase: a new request replaces whatever item was there.
      return { phase: "starting", item: { ...action.item, key: ++lastKey } };
    case "started":
      return state.phase === "starting" ? { phase: "active", item: state.item } : state;
    case "failed":
      if (state.phase !== "starting") return state;
      // A failure without a time goes back to where the request began: an item handed over at 12
      // restores at 12. A reported 0 is kept, since `??` passes over only null and undefined.
      return { phase: "restoring", item: state.item, time: action.time ?? state.item.time };
    case "stopped":
      if (!pipHoldsPlayer(state)) return state;
      // A video that was paused when the window stopped has nothing to resume, so it skips the
      // restoring phase.
      return action.playing ? { phase: "restoring", item: state.item, time: action.time } : PIP_IDLE;
    case "restored":
      return state.phase === "restoring" ? PIP_IDLE : state;
    case "cancel":
      return PIP_IDLE;
  }
}

/**
 * A restoring state still has its item but doesn't count here, so `pipAssetId` answers null for
 * it.
 */
export function pipHoldsPlayer(
  state: PipState,
): state is Extract<PipState, { phase: "starting" | "active" }> {
  return state.phase === "starting" || state.phase === "active";
}

export function pipAssetId(state: PipState): string | null {
  return pipHoldsPlayer(state) ? state.item.asset.id : null;
}
