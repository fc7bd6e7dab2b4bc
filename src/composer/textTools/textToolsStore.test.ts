/*
 * Exercises the store's change detection and panel order, then the arithmetic of the band and
 * toolbar heights. The store tests record listener calls or command names, so the order of side
 * effects is checked along with the resulting state.
 */
import { expect, it, vi } from "vitest";
import { lightTheme } from "@/design/theme/theme";
import { shownBandHeight } from "./band";
import { createTextToolsStore, INITIAL_TEXT_TOOLS, type TextToolsEditor } from "./textToolsStore";
import { toolbarMaxHeight } from "./toolbarLimit";

/** An editor that writes the name of each command into the log. */
const loggingEditor = (log: string[]) =>
  new Proxy({} as TextToolsEditor, { get: (_, name: string) => () => log.push(name) });

it("reports real changes only, comparing marks by identity", () => {
  const store = createTextToolsStore();
  const listener = vi.fn();
  store.subscribe(listener);
  // Equal contents in new objects count as unchanged here: the selection is compared by start and
  // end, the typing styles by their joined text.
  store.publish({ focused: false, selection: { start: 0, end: 0 }, typingStyles: [] });
  expect(listener).not.toHaveBeenCalled();
  store.publish({ marks: [] });
  expect(listener).toHaveBeenCalledOnce();
});

it("holds the keyboard's space around a panel, which opens only on visible tools and outlasts the focus", () => {
  const log: string[] = [];
  const store = createTextToolsStore({ open: () => log.push("open"), close: () => log.push("close") });
  const unregisterEarlier = store.register(loggingEditor([]));
  store.register(loggingEditor(log));
  // The second editor has already taken over, so this must leave it in place. Otherwise
  // dismissKeyboard and restoreFocus would be missing from the final log.
  unregisterEarlier();
  store.openPanel("format");
  store.closePanel();
  expect(log).toEqual([]);

  store.publish({ capable: true, focused: true });
  store.openPanel("format");
  store.openPanel("format");
  store.publish({ focused: false });
  expect(store.isVisible()).toBe(true);
  store.closePanel();
  expect(log).toEqual(["open", "dismissKeyboard", "restoreFocus", "close"]);
});

// A positive tuck adds to the base of 42, so 26 gives 68, while -5 adds nothing.
it.each([
  { state: {}, tuck: 26, height: 68 },
  { state: {}, tuck: -5, height: 42 },
  { state: { contextual: true, menuRequested: true }, tuck: 0, height: 66 },
  { state: { contextual: true }, tuck: 0, height: 0 },
  { state: { placement: "dock" }, tuck: 0, height: 0 },
] as const)("gives the band $height with $state and a tuck of $tuck", ({ state, tuck, height }) => {
  const shown = { ...INITIAL_TEXT_TOOLS, capable: true, focused: true, placement: "keyboard" as const };
  expect(shownBandHeight({ ...shown, ...state }, tuck)).toBe(height);
});

// At 844 the taken space is 482: keyboard 300, insets 50, composer 60, header with spacing 72. At
// 400 that leaves -82, so the floor of two rows applies.
it.each([
  [844, 362],
  [400, 88],
])("limits the toolbar in a window of %i to %i", (windowHeight, limit) => {
  const room = { keyboardHeight: 300, insets: { top: 30, bottom: 20 }, fontScale: 1, composerHeight: 60 };
  expect(toolbarMaxHeight(lightTheme, { ...room, windowHeight })).toBe(limit);
});
