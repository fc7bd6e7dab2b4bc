import { listen } from "@/lib/listen";
import { frameRect } from "../window";

/** Heights in the frame at which it looks for what is on top, since a sheet may cover only the lower part. */
const PROBES = [0.5, 0.8];

function scrollersAround(element: Element | null): Element[] {
  const scrollers = [];
  for (let box = element; box; box = box.parentElement) {
    const scrolls =
      box.scrollHeight > box.clientHeight && /auto|scroll/.test(getComputedStyle(box).overflowY);
    if (scrolls) scrollers.push(box);
  }
  return scrollers;
}

/** The list or page that fills the screen, or the layer above it. */
function scrollerOnTop(): Element | undefined {
  const { x, y, width, height } = frameRect.getSnapshot();
  for (const part of PROBES) {
    const scroller = scrollersAround(document.elementFromPoint(x + width / 2, y + part * height)).at(-1);
    if (scroller) return scroller;
  }
  return undefined;
}

/**
 * Lets the wheel scroll what is on top also where nothing under the pointer scrolls: beside the frame, and over a
 * screen's header or field. Returns a function that ends it.
 */
export function scrollFromAnywhere(): () => void {
  const onWheel = (event: WheelEvent) => {
    const { deltaX, deltaY } = event;
    if (event.defaultPrevented || event.ctrlKey || Math.abs(deltaX) > Math.abs(deltaY)) return;
    if (scrollersAround(event.target as Element).length > 0) return;
    const scroller = scrollerOnTop();
    // A list asks for its wheel events, to tell the person's scrolling from its own.
    scroller?.dispatchEvent(new WheelEvent("wheel", { deltaY }));
    scroller?.scrollBy({ top: deltaY, behavior: "instant" });
  };
  return listen(window, "wheel", onWheel, { passive: true });
}
