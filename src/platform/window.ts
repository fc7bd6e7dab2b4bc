import { followedStore, listen, together } from "@/lib/listen";
import type { Store } from "@/lib/store";

export interface Size {
  width: number;
  height: number;
}

export interface Rect extends Size {
  x: number;
  y: number;
}

export interface Insets {
  top: number;
  right: number;
  bottom: number;
  left: number;
}

export type ColorScheme = "light" | "dark";

const hasDocument = () => typeof document !== "undefined";

/** The element that the app lives in; null in a test that draws without it. */
export function frameElement(): HTMLElement | null {
  return hasDocument() ? document.getElementById("app") : null;
}

function readFrame(): Rect {
  const frame = frameElement();
  if (!frame) return { x: 0, y: 0, width: globalThis.innerWidth ?? 0, height: globalThis.innerHeight ?? 0 };
  // Offsets ignore transforms, so the frame keeps its measures while it recedes behind a sheet.
  return { x: frame.offsetLeft, y: frame.offsetTop, width: frame.offsetWidth, height: frame.offsetHeight };
}

function followBoxes(boxes: (Element | null)[], changed: () => void): () => void {
  const observer = new ResizeObserver(changed);
  for (const box of boxes) if (box) observer.observe(box, { box: "border-box" });
  return together(() => observer.disconnect(), listen(window, "resize", changed));
}

/** Where the frame stands in the browser's window. A layer adds `x` and `y` to the frame's coordinates. */
export const frameRect: Store<Rect> = followedStore(readFrame, (changed) =>
  hasDocument() ? followBoxes([frameElement()], changed) : () => {},
);

/** What every rule means by the size of the window. */
export const frameSize: Store<Size> = followedStore(() => {
  const { width, height } = frameRect.getSnapshot();
  return { width, height };
}, frameRect.subscribe);

/**
 * Safari's `medium` is always 16 px. On an iPhone its system font has the size of the settings, 17 px if left as it
 * is; on a Mac, which lacks the first of the two properties, that font doesn't follow them either.
 */
const measuresSystemFont =
  typeof CSS !== "undefined" &&
  CSS.supports("-webkit-touch-callout", "none") &&
  CSS.supports("font", "-apple-system-body");
const TEXT_SIZE = measuresSystemFont
  ? { style: "font: -apple-system-body", usual: 17 }
  : { style: "font-size: medium", usual: 16 };

const PROBES = {
  // Two probes, because a turned phone swaps left and right without changing their sum.
  topLeft: "padding: env(safe-area-inset-top) 0 0 env(safe-area-inset-left)",
  bottomRight: "padding: 0 env(safe-area-inset-right) env(safe-area-inset-bottom) 0",
  font: `${TEXT_SIZE.style}; width: 1em; height: 1em`,
  // Too large for a browser's smallest text size to change it.
  hundred: "font-size: 100px; width: 1em; height: 1em",
};
type ProbeName = keyof typeof PROBES;
const probes = new Map<ProbeName, HTMLElement>();

/** An invisible box whose size is a value that only CSS knows. */
function probe(name: ProbeName): HTMLElement {
  const box = probes.get(name) ?? document.createElement("div");
  if (!box.isConnected) {
    box.style.cssText = `position: fixed; top: 0; left: 0; visibility: hidden; ${PROBES[name]}`;
    document.body.append(box);
    probes.set(name, box);
  }
  return box;
}

function probedStore<const Names extends ProbeName[], T>(
  names: Names,
  read: (sizeOf: (name: Names[number]) => Size) => T,
  absent: T,
): Store<T> {
  return followedStore(
    () => (hasDocument() ? read((name) => probe(name).getBoundingClientRect()) : absent),
    (changed) => (hasDocument() ? followBoxes(names.map(probe), changed) : () => {}),
  );
}

export const safeAreaInsets: Store<Insets> = probedStore(
  ["topLeft", "bottomRight"],
  (sizeOf) => {
    const { height: top, width: left } = sizeOf("topLeft");
    const { height: bottom, width: right } = sizeOf("bottomRight");
    return { top, right, bottom, left };
  },
  { top: 0, right: 0, bottom: 0, left: 0 },
);

/** The text size chosen in the browser or the system; 1 is the usual one. */
export const fontScale: Store<number> = probedStore(
  ["font"],
  (sizeOf) => sizeOf("font").height / TEXT_SIZE.usual || 1,
  1,
);

/**
 * By how much the browser enlarges every font size and line height by itself: Firefox does under "Zoom text only". The
 * font scale holds it too, so the text styles take it out again.
 */
export const textZoom: Store<number> = probedStore(
  ["hundred"],
  (sizeOf) => sizeOf("hundred").height / 100 || 1,
  1,
);

function mediaStore<T>(query: string, matching: T, otherwise: T): Store<T> {
  return followedStore(
    () => (globalThis.matchMedia?.(query).matches ? matching : otherwise),
    (changed) => listen(globalThis.matchMedia?.(query), "change", changed),
  );
}

/** The system's own scheme, whatever `setColorScheme` was given. */
export const systemColorScheme = mediaStore<ColorScheme>("(prefers-color-scheme: dark)", "dark", "light");

/** Whether the person works with a mouse or the like, so that no soft keyboard comes up. */
export const hasMouse = mediaStore("(hover: hover) and (pointer: fine)", true, false);

export const reduceMotion = mediaStore("(prefers-reduced-motion: reduce)", true, false);

/** False in a browser that doesn't know the setting. */
export const reduceTransparency = mediaStore("(prefers-reduced-transparency: reduce)", true, false);

/** Sets the scheme of what the browser draws itself: scroll bars, form controls, the keyboard. */
export function setColorScheme(scheme: ColorScheme | "unspecified"): void {
  if (!hasDocument()) return;
  // Without `only`, a browser may darken a light page by itself.
  document.documentElement.style.colorScheme = scheme === "unspecified" ? "light dark" : `only ${scheme}`;
}

/** Colours the status bar and the browser's own bars. */
export function setThemeColor(color: string): void {
  if (!hasDocument()) return;
  const tags = [...document.querySelectorAll<HTMLMetaElement>('meta[name="theme-color"]')];
  if (tags.length === 0) {
    tags.push(
      document.head.appendChild(Object.assign(document.createElement("meta"), { name: "theme-color" })),
    );
  }
  for (const tag of tags) tag.content = color;
}
