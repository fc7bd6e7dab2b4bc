/*
 * Holds the window's measures and preferences in stores with fixed starting values, and records
 * what the setters were given instead of changing a real window.
 */
import { createStore } from "@/lib/store";
import type { ColorScheme, Insets, Rect } from "../window";

// The stores are writable here: a test sets them.
export const frameRect = createStore<Rect>({ x: 0, y: 0, width: 390, height: 844 });
/**
 * The same store under a second name, so setting either one changes both.
 */
export const frameSize = frameRect;
export const safeAreaInsets = createStore<Insets>({ top: 0, right: 0, bottom: 0, left: 0 });
export const fontScale = createStore(1);
export const textZoom = createStore(1);
export const systemColorScheme = createStore<ColorScheme>("light");
export const hasMouse = createStore(true);
export const reduceMotion = createStore(false);
export const reduceTransparency = createStore(false);

export const fakeWindow = { colorScheme: "unspecified", themeColor: "" };

/**
 * Null where there is no document at all, as in a test without a DOM.
 */
export const frameElement = () => globalThis.document?.getElementById("app") ?? null;

export function setColorScheme(scheme: ColorScheme | "unspecified"): void {
  fakeWindow.colorScheme = scheme;
}

export function setThemeColor(color: string): void {
  fakeWindow.themeColor = color;
}
