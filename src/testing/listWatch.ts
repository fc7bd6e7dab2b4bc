export interface ListWatch {
  /** The most that a visible row moved between two frames, apart from the person's own scrolling. */
  largestShift: number;
  mostRows: number;
  /** Frames in which the rows left a part of the viewport empty that they should have covered. */
  blankFrames: number;
  /** How far the person has scrolled, downwards. */
  travelled: number;
}

/**
 * Looks at a timeline's scroller after every frame, until it leaves the document; the answer is kept up to
 * date. It refers to nothing outside itself, so that it can be sent into a page.
 */
export function watchList(scroller: HTMLElement): ListWatch {
  const watch = { largestShift: 0, mostRows: 0, blankFrames: 0, travelled: 0 };
  let origin = scroller.scrollTop;
  let before = new Map<Element, number>();

  // At its first row the list stands still, however far the person scrolls on, until an older page arrives. It is
  // looked at before the list hears of the scroll: by then a sign that it loads may stand above that row.
  let stood = false;
  scroller.addEventListener(
    "scroll",
    () => {
      const content = scroller.lastElementChild ?? scroller;
      stood ||= content.getBoundingClientRect().top > scroller.getBoundingClientRect().top - 1;
    },
    { capture: true },
  );

  // What the list writes itself is a correction, and no movement of the person's.
  scroller.scrollBy = (options?: ScrollToOptions | number) => {
    const from = scroller.scrollTop;
    Reflect.apply(Element.prototype.scrollBy, scroller, [options]);
    origin += scroller.scrollTop - from;
  };

  const afterPaint = new MessageChannel();
  afterPaint.port1.onmessage = () => {
    if (!scroller.isConnected) return;
    const view = scroller.getBoundingClientRect();
    const rows = [...scroller.querySelectorAll("[data-key]")];
    const now = new Map<Element, number>();
    const seen = stood && rows.find((row) => before.has(row));
    if (seen) {
      const way = (before.get(seen) ?? 0) - (seen.lastElementChild ?? seen).getBoundingClientRect().top;
      origin = Math.min(origin, scroller.scrollTop - Math.min(way, watch.travelled));
    }
    stood = false;
    watch.travelled = scroller.scrollTop - origin;
    for (const row of rows) {
      const { top } = (row.lastElementChild ?? row).getBoundingClientRect();
      if (top < view.top || top > view.bottom) continue;
      const place = top + watch.travelled;
      now.set(row, place);
      watch.largestShift = Math.max(watch.largestShift, Math.abs(place - (before.get(row) ?? place)));
    }
    const all = rows[0]?.parentElement?.getBoundingClientRect() ?? view;
    const gapAbove = (rows[0]?.getBoundingClientRect().top ?? view.bottom) - Math.max(all.top, view.top);
    const gapBelow =
      Math.min(all.bottom, view.bottom) - (rows.at(-1)?.getBoundingClientRect().bottom ?? view.top);
    if (Math.max(gapAbove, gapBelow) > 1) watch.blankFrames += 1;
    watch.mostRows = Math.max(watch.mostRows, rows.length);
    before = now;
    requestAnimationFrame(() => afterPaint.port2.postMessage(null));
  };
  afterPaint.port2.postMessage(null);
  return watch;
}
