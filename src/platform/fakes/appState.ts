/*
 * Replaces the app's state with a store that starts as active. A test sets it and fires window
 * blur and focus by hand.
 */
import { createSignal } from "@/lib/listen";
import { createStore } from "@/lib/store";
import type { AppState } from "../appState";

const blurs = createSignal();
const focuses = createSignal();

export const appState = createStore<AppState>("active");
export const onWindowBlur = blurs.subscribe;
export const onWindowFocus = focuses.subscribe;

export const fakeAppState = { set: appState.set, blurWindow: blurs.emit, focusWindow: focuses.emit };
