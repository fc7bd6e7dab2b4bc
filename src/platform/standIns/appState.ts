/*
 * Starts as "active"; `appStateStandIn` changes the state and emits the blur that `onWindowBlur`
 * subscribers hear.
 */
import type { AppState } from "../appState";
import { createSignal } from "../listen";
import { createStore } from "../store";

const blurs = createSignal();

export const appState = createStore<AppState>("active");
export const onWindowBlur = blurs.subscribe;

export const appStateStandIn = { set: appState.set, blurWindow: blurs.emit };
