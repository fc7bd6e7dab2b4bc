import { frameRect, type Rect, type Size } from "./window";

export interface Point {
  x: number;
  y: number;
}

/** A pointer's position in the frame's coordinates. */
export function pointInFrame(event: { clientX: number; clientY: number }): Point {
  const frame = frameRect.getSnapshot();
  return { x: event.clientX - frame.x, y: event.clientY - frame.y };
}

/** The element's rectangle in the frame's coordinates, as drawn now; null when it is gone or 0 by 0. */
export function measureInFrame(element: Element | null | undefined): Rect | null {
  if (!element?.isConnected) return null;
  const { left, top, width, height } = element.getBoundingClientRect();
  if (width === 0 && height === 0) return null;
  return { ...pointInFrame({ clientX: left, clientY: top }), width, height };
}

/** Whether a part of it lies within the frame, whatever covers it there. */
export function isInFrame(element: Element | null | undefined): boolean {
  const rect = measureInFrame(element);
  const { width, height } = frameRect.getSnapshot();
  return (
    rect !== null && rect.x < width && rect.x + rect.width > 0 && rect.y < height && rect.y + rect.height > 0
  );
}

/** Reports the laid-out size (transforms left out) before the next paint and after every change, until the returned function is called. */
export function observeSize(element: Element, listener: (size: Size) => void): () => void {
  const observer = new ResizeObserver((entries) => {
    const box = entries.at(-1)?.borderBoxSize[0];
    if (box) listener({ width: box.inlineSize, height: box.blockSize });
  });
  observer.observe(element, { box: "border-box" });
  return () => observer.disconnect();
}

/** The height with its fraction, as laid out: no transform of the element or of a screen around it changes it. */
export function laidOutHeight(element: Element): number {
  return Number.parseFloat(getComputedStyle(element).height) || 0;
}

/**
 * How far the element's bottom edge lies below the top of a positioned ancestor, as laid out: no transform between them
 * changes it. Null outside that ancestor.
 */
export function laidOutBottom(element: HTMLElement, ancestor: Element): number | null {
  let bottom = element.offsetHeight;
  let step: Element | null = element;
  for (; step instanceof HTMLElement && step !== ancestor; step = step.offsetParent) bottom += step.offsetTop;
  return step === ancestor ? bottom : null;
}

export interface SizeWatcher {
  observe(element: Element): void;
  unobserve(element: Element): void;
  disconnect(): void;
}

/** Calls the listener once before a paint in which any of the observed elements has a new size. */
export function watchSizes(listener: () => void): SizeWatcher {
  const observer = new ResizeObserver(listener);
  return {
    observe: (element) => observer.observe(element, { box: "border-box" }),
    unobserve: (element) => observer.unobserve(element),
    disconnect: () => observer.disconnect(),
  };
}
