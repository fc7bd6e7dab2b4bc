// The list remembers one place (a row and a line of the window, or "end") and puts it back after every change.
// Each change goes through the same phases, all before the next paint:
//   1. follow the person: a scroll that wasn't ours moves the remembered place (`followPerson`);
//   2. measure: read the heights of the mounted rows (`dom.measure`);
//   3. arrange: give the rows their tops and bring the place back, or as far as an animated scroll has come. At rest that
//      writes the scroll position; while the person moves the list, or it still glides, the rows shift within the room
//      above them instead (`arrange`);
//   4. finish, in a microtask: mount the rows that are missing, which starts again at 1, then report (`finish`).
import { createAnimatedValue } from "@/design/animation/animatedValue";
import { easeOut } from "@/design/timing";
import { listen, together } from "@/lib/listen";
import { nextFrame, runAfterInteractions } from "@/platform/idle";
import { watchUserScroll } from "../scroll/userScroll";
import { createListGeometry, type Place } from "./geometry";
import { createListDom, type ListElements } from "./listDom";
import { createListReports } from "./listReports";
import type { ListListener, TimelineListHandle } from "./listTypes";

const GLIDE = { duration: 360, easing: easeOut };
/** An animated scroll jumps over whatever is farther than this many viewports. */
const GLIDE_SPAN = 1.2;
/** A row rests in place after this many frames in which no height changed. */
const RESTING_FRAMES = 2;
/** Rows that keep changing their height must not keep the page from painting. */
const MAX_PASSES = 12;

export interface ListDriver {
  handle: TimelineListHandle;
  /** To be called after every commit of the list's elements. */
  commit(keys: readonly string[], hasOlder: boolean): void;
  dispose(): void;
}

/**
 * Keeps a window of rows mounted and one remembered place still. `draw` mounts the given rows before it
 * returns, which leads to a `commit`.
 */
export function createListDriver(
  elements: ListElements,
  draw: (keys: readonly string[]) => void,
  listener: ListListener,
): ListDriver {
  const geometry = createListGeometry();
  const { table, frame } = geometry;
  const dom = createListDom(elements, geometry, onResize);
  const reports = createListReports(geometry, dom.offset, listener);
  /** The share of an animated scroll that is still to run, and its whole way. */
  const remaining = createAnimatedValue(0);
  let way = 0;
  let place: Place | null = "end";
  let seek: { key: string; abandon(): void } | null = null;
  /**
   * The person's movement, with the glide after it. Once the list has gone elsewhere in the middle of it, it is
   * "overruled": a browser that glides by itself still reports places from before it heard of that.
   */
  let gesture: "none" | "leads" | "overruled" = "none";
  let fingerDown = false;
  let duringNotice = false;
  let unfinished = false;
  let finishing = false;
  let disposed = false;
  /** Rows out of sight are mounted too. Before the first picture they would only hold it up. */
  let mountsAhead = false;

  const lag = () => way * remaining.get();

  function stopTravel() {
    seek?.abandon();
    remaining.stop();
    way = 0;
  }

  /** Call it before every change of the geometry: the browser may have scrolled and not sent the event yet. */
  function followPerson() {
    if (!dom.takeForeignScroll() || gesture === "overruled") return;
    place = geometry.placeAt(dom.offset());
    stopTravel();
    reports.scroll("person");
  }

  function arrange() {
    dom.placeRows();
    const mayWrite = gesture !== "leads";
    if (place) dom.moveTo(geometry.clamp(geometry.clamp(geometry.offsetOf(place)) + lag()), mayWrite);
    if (!unfinished && !finishing) void Promise.resolve().then(finish);
    unfinished = true;
  }

  /** Mounts what is missing and reports, outside React's commit and still before the paint. */
  function finish() {
    finishing = true;
    for (let pass = 0; unfinished && !disposed && frame.viewport > 0 && pass < MAX_PASSES; pass++) {
      unfinished = false;
      const missing = geometry.windowAt(dom.offset(), dom.mountedKeys(), mountsAhead);
      if (missing) draw(missing);
      else reports.sizes();
      if (missing || unfinished || endUnseenGlide()) continue;
      takePlaceAtRest();
      reports.position(lag() === 0 ? "list" : "glide");
    }
    if (unfinished && frame.viewport > 0) nextFrame(() => disposed || refresh());
    finishing = unfinished = duringNotice = false;
  }

  /**
   * At the very first row a glide would go on unseen, through the room above, and the next tap would only end it.
   * Nothing moves there any more that a written position could disturb.
   */
  function endUnseenGlide(): boolean {
    if (gesture !== "leads" || fingerDown || dom.offset() > 0 || !geometry.isKnownAbove(0)) return false;
    gesture = "overruled";
    arrange();
    return true;
  }

  /** The end, or a place out of reach, would move the rows when the content grows later. */
  function takePlaceAtRest() {
    if (seek || lag() !== 0 || !place) return;
    const reached = place !== "end" && Math.abs(geometry.offsetOf(place) - dom.offset()) <= 1;
    if (!reached) place = geometry.placeAt(dom.offset());
  }

  function refresh() {
    followPerson();
    arrange();
  }

  function mountAhead() {
    if (mountsAhead) return;
    mountsAhead = true;
    refresh();
  }

  function onResize() {
    duringNotice = true;
    followPerson();
    dom.measure();
    arrange();
  }

  /** A glide of the person's goes on from there, unless it is to end or an animated scroll takes its place. */
  function goTo(target: Place | null, animated: boolean, endsGlide = false) {
    dom.takeForeignScroll();
    stopTravel();
    place = target;
    if (target && animated) {
      const span = GLIDE_SPAN * frame.viewport;
      way = Math.max(-span, Math.min(dom.offset() - geometry.clamp(geometry.offsetOf(target)), span));
      remaining.set(1);
      remaining.timing(0, GLIDE);
    }
    if (gesture === "leads" && (endsGlide || lag() !== 0)) gesture = "overruled";
    arrange();
  }

  function awaitRest(key: string): Promise<void> {
    return new Promise((resolve, reject) => {
      let calm = 0;
      let height = geometry.contentHeight();
      let cancelFrame = nextFrame(check);
      function check() {
        calm = lag() === 0 && height === geometry.contentHeight() ? calm + 1 : 0;
        height = geometry.contentHeight();
        if (calm < RESTING_FRAMES) {
          cancelFrame = nextFrame(check);
          return;
        }
        seek = null;
        takePlaceAtRest();
        resolve();
      }
      function abandon() {
        seek = null;
        cancelFrame();
        reject(new Error("The list did not reach the row."));
      }
      seek = { key, abandon };
    });
  }

  const handle: TimelineListHandle = {
    offset: dom.offset,
    firstItemOffset: geometry.firstItemOffset,
    footerHeight: () => frame.footer,
    itemLayout(index) {
      const size = table.sizeOf(table.keys()[index] ?? "");
      return size ? { y: table.topOf(index), height: size.height } : null;
    },
    visibleRange: () => geometry.rangeAround(dom.offset(), 0),
    isMoving: () => gesture === "leads" || lag() !== 0,
    isHeld: () => fingerDown,
    holdItem(index, line) {
      const key = table.keys()[index];
      followPerson();
      if (key !== undefined) goTo(geometry.placeOf(key, line, dom.offset()), false);
    },
    wayToItem(index, insets) {
      followPerson();
      return geometry.wayTo(table.keys()[index] ?? "", dom.offset(), insets);
    },
    revealItem(index, insets) {
      const way = handle.wayToItem(index, insets);
      const key = table.keys()[index];
      if (key === undefined || seek) return;
      goTo(geometry.placeOf(key, 0, dom.offset() + way), false, true);
      // At once: the rows that come into reach change the content's height, and whoever still believed to follow
      // the end would scroll back to it.
      if (way !== 0) reports.scroll("person");
    },
    recheckEnds() {
      reports.forgetEnds();
      refresh();
    },
    scrollToOffset: (y, animated) => goTo(geometry.placeAt(geometry.clamp(y)), animated),
    scrollToEnd: (animated, endsGlide) => goTo("end", animated, endsGlide),
    async scrollToIndex(index, { viewPosition, animated }) {
      const key = table.keys()[index];
      if (key === undefined) throw new RangeError("The list has no such row.");
      goTo({ key, line: viewPosition, distance: viewPosition * frame.viewport }, animated, true);
      await awaitRest(key);
      mountAhead();
    },
  };

  /** With the focus on the list itself, the browser would scroll on through the room above the rows. */
  function goToEdge(event: KeyboardEvent) {
    if (event.target !== elements.scroller || (event.key !== "Home" && event.key !== "End")) return;
    event.preventDefault();
    goTo(event.key === "End" ? "end" : geometry.placeAt(0), false, true);
    reports.scroll("person");
  }

  const stopListening = together(
    listen(elements.scroller, "keydown", goToEdge),
    runAfterInteractions(mountAhead),
    listen(elements.scroller, "scroll", refresh, { passive: true }),
    remaining.subscribe(refresh),
    watchUserScroll(elements.scroller, {
      onStep() {
        gesture = "leads";
      },
      onFinger(down) {
        fingerDown = down;
      },
      onStart(source) {
        mountAhead();
        if (seek || lag() !== 0) goTo(geometry.placeAt(dom.offset()), false);
        listener.onDragStart(source);
      },
      onEnd() {
        gesture = "none";
        refresh();
      },
    }),
  );

  return {
    handle,
    commit(keys, hasOlder) {
      followPerson();
      geometry.setHasOlder(hasOlder);
      if (keys !== table.keys()) {
        place = geometry.replaceKeys(keys, place, dom.offset());
        if (seek && table.indexOf(seek.key) < 0) stopTravel();
        reports.forgetEnds();
      }
      dom.adoptRows(duringNotice);
      dom.measure();
      reports.noteCommit();
      arrange();
    },
    dispose() {
      disposed = true;
      stopListening();
      stopTravel();
      dom.dispose();
    },
  };
}
