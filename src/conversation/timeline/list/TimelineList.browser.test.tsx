/*
 * Runs the list in a real browser with real scrolling, touch and keys, because its promises are
 * about pixels and frames. `openList` renders it over a store that tests change from outside, and
 * its listener writes each call into `reports`, so that order and number can be checked. Shifts of
 * the rows are measured by `watchList`, and a pixel of rounding is allowed throughout.
 */
import { createRef, type Ref, useState } from "react";
import { describe, expect, it, vi } from "vitest";
import { cdp, page, userEvent } from "vitest/browser";
import { createStore, type Store } from "@/lib/store";
import { useStore } from "@/lib/useStore";
import { frames } from "@/testing/frames";
import { watchList } from "@/testing/listWatch";
import { renderThemed } from "@/testing/render";
import type { ListListener, TimelineListHandle } from "./listTypes";
import { TimelineList } from "./TimelineList";

const INSETS = { top: 0, bottom: 0 };
/**
 * Heights follow from the id, from 40.25 to 169.25, so a row keeps its height whenever its range
 * is built again. Row 4 gets 40.25 + 148 % 130 = 58.25.
 */
const range = (from: number, to: number) =>
  Array.from({ length: to - from }, (_, n) => ({
    id: `${from + n}`,
    height: 40.25 + (((from + n) * 37) % 130),
  }));

/**
 * The date stands only above the first row and leaves it when older rows arrive. The body comes
 * last, as `draw` asks, and must not move when that happens. A click makes it 140 higher.
 */
function Row({ id, height, first }: { id: string; height: number; first: boolean }) {
  const [grown, setGrown] = useState(false);
  return (
    <>
      {first && <p style={{ height: 42 }}>Today</p>}
      <div style={{ height: height + (grown ? 140 : 0) }}>
        <button type="button" data-testid={`row-${id}`} onClick={() => setGrown(true)}>
          {id}
        </button>
      </div>
    </>
  );
}

interface ListProps {
  store: Store<{ items: ReturnType<typeof range>; band: boolean }>;
  paged: boolean;
  listener: ListListener;
  ref: Ref<TimelineListHandle>;
}

/**
 * The two buttons give the keyboard a stop on either side of the list. The band makes the header
 * 48 higher while a page is on its way.
 */
function List({ store, paged, listener, ref }: ListProps) {
  const { items, band } = useStore(store);
  return (
    <>
      <button type="button">Before</button>
      <TimelineList
        ref={ref}
        testID="list"
        items={items}
        hasOlder={paged}
        insets={INSETS}
        listener={listener}
        header={<div style={{ height: band ? 148 : 100 }} />}
        draw={(item, index) => <Row {...item} first={index === 0} />}
      />
      <button type="button">After</button>
    </>
  );
}

/** With `paged`, nearing the start shows a band and then brings 50 older rows. */
async function openList(first: number, end: number, paged = false) {
  const store = createStore({ items: range(first, end), band: false });
  const set = (change: Partial<ReturnType<typeof store.getSnapshot>>) =>
    store.set({ ...store.getSnapshot(), ...change });
  const items = () => store.getSnapshot().items;
  const ref = createRef<TimelineListHandle>();
  const reports: string[] = [];
  const listener: ListListener = {
    onViewportHeight: () => reports.push("viewport"),
    // Reads the last row's height at the very moment of the commit, which shows whether it has
    // been measured by then.
    onLayoutCommit: () =>
      reports.push(`commit, last row ${ref.current?.itemLayout(items().length - 1)?.height}`),
    onContentHeight: () => reports.push("height"),
    onScroll: ({ by }) => reports.push(`scroll by ${by}`),
    onFirstRender: () => reports.push("first render"),
    onDragStart: (source) => reports.push(`drag by ${source}`),
    onNearEnd() {},
    async onNearStart() {
      reports.push("near start");
      // The band also stands for a load under way, so a second call meanwhile brings no second
      // page.
      if (!paged || store.getSnapshot().band) return;
      set({ band: true });
      await frames(2);
      const oldest = Number(items()[0]?.id);
      // The band goes and the page comes in one change, so the list has to make up for both at
      // once. From 1000 as the oldest, rows 950 to 999 are added.
      set({ band: false, items: [...range(oldest - 50, oldest), ...items()] });
    },
  };
  await renderThemed(<List store={store} paged={paged} listener={listener} ref={ref} />);
  const scroller = page.getByTestId("list").element() as HTMLElement;
  return { scroller, list: ref.current as TimelineListHandle, reports, set, items };
}

const rowElement = (id: number | string) => page.getByTestId(`row-${id}`).element() as HTMLElement;
/**
 * The button's parent is the row's body, so a date above it doesn't count.
 */
const bodyBox = (id: number | string) =>
  (rowElement(id).parentElement as HTMLElement).getBoundingClientRect();

async function turnWheel() {
  // A positive distance scrolls up, towards older rows.
  await cdp().send("Input.synthesizeScrollGesture", {
    x: 100,
    y: 100,
    yDistance: 3000,
    speed: 3000,
    gestureSourceType: "mouse",
  });
}

/** The events carry their own times, so that the finger is fast however slow the machine is. */
async function flick(steps: number) {
  // Each step is 40 pixels in 8 ms, downwards, which pulls older rows into view. With no steps the
  // finger goes down and up in one place, which is a tap.
  const start = Date.now() / 1000;
  const send = (type: "touchStart" | "touchMove" | "touchEnd", step: number) =>
    cdp().send("Input.dispatchTouchEvent", {
      type,
      timestamp: start + step * 0.008,
      touchPoints: type === "touchEnd" ? [] : [{ x: 100, y: 60 + step * 40 }],
    });
  await send("touchStart", 0);
  await Promise.all([
    ...Array.from({ length: steps }, (_, step) => send("touchMove", step + 1)),
    send("touchEnd", steps),
  ]);
}

async function fling(scroller: HTMLElement) {
  await flick(6);
  // Waits until the position is the same after four frames, when the glide is over. No real
  // position is -1, so it waits at least once.
  for (let top = -1; top !== scroller.scrollTop; await frames(4)) top = scroller.scrollTop;
}

describe("the start", () => {
  it.each([3, 500])("stands at the end of %i rows before any frame", async (count) => {
    const { scroller } = await openList(0, count);
    expect(Math.abs(bodyBox(count - 1).bottom - scroller.getBoundingClientRect().bottom)).toBeLessThanOrEqual(
      1,
    );
  });

  it("reports a commit, with the newest row measured, before the new height", async () => {
    const { reports, set, items } = await openList(0, 60);
    // The first rows have been measured, and the list has come to rest.
    await frames(2);
    // Emptied in place, because the listener holds this same array.
    reports.length = 0;
    set({ items: [...items(), { id: "new", height: 77 }] });
    await frames(1);
    // On a busy machine the rows out of sight are mounted only now, and reported behind these.
    expect(reports.slice(0, 2)).toEqual(["commit, last row 77", "height"]);
  });
});

describe("the place", () => {
  it("stays when a page and its band arrive, a row above goes, or the cut row grows", async () => {
    const { scroller, list, set, items, reports } = await openList(1000, 1050, true);
    await list.scrollToIndex(4, { viewPosition: 0, animated: false });
    await frames(1);
    const watch = watchList(scroller);
    // Goes to offset 60, within the header of 100, which is near enough to the start to call for
    // the page.
    scroller.scrollTop -= list.offset() - 60;
    await expect.poll(() => items().length).toBe(100);
    await frames(3);
    set({ items: items().filter(({ id }) => id !== "995") });
    await frames(3);
    scroller.scrollTop += 310;
    await frames(3);
    // The upper edge cuts this row, so its growth has to go upwards, out of view, for the rows
    // below to stay.
    rowElement(items()[list.visibleRange().first]?.id ?? "").click();
    await frames(3);
    expect(watch.largestShift).toBeLessThanOrEqual(1);
    expect(reports.filter((report) => report === "near start")).toHaveLength(1);
  });

  it.each([
    ["wheel", turnWheel],
    ["touch", fling],
  ] as const)(
    "stays while pages arrive under a %s, without a write before it rests",
    async (source, gesture) => {
      const { scroller, list, items, reports } = await openList(1000, 1020, true);
      const watch = watchList(scroller);
      const write = scroller.scrollBy;
      const writes: string[] = [];
      scroller.scrollBy = (options) => {
        // Notes for each write whether the list was still moving when it came.
        writes.push(list.isMoving() ? "moving" : "at rest");
        write(options as ScrollToOptions);
      };
      // Two pages are needed, 20 + 50 + 50 = 120. The limit of 40 gestures ends the loop if pages
      // stop coming.
      for (let round = 0; round < 40 && items().length < 120; round++) {
        await gesture(scroller);
      }
      await expect.poll(list.isMoving).toBe(false);
      expect(writes).not.toContain("moving");
      expect(items().length).toBeGreaterThanOrEqual(120);
      expect(reports).toContain(`drag by ${source}`);
      expect(watch.largestShift).toBeLessThanOrEqual(1);
    },
  );

  it("answers a tap as soon as a glide has come to the very first row", async () => {
    const { scroller, list } = await openList(0, 20);
    const clicked = vi.fn();
    scroller.addEventListener("click", clicked);
    await flick(6);
    while (list.offset() > 0) await frames(1);
    // The browser hears of the end a moment later.
    await frames(4);
    // A tap during a glide would only stop it, so the click shows that the glide is really over.
    await flick(0);
    await expect.poll(() => clicked.mock.calls.length).toBe(1);
  });

  it("is held by fewer than 100 rows on the way through 5,000", async () => {
    const { scroller } = await openList(0, 5000);
    const watch = watchList(scroller);
    while (scroller.scrollTop > 0) {
      // Some 86 rows of average height at a time, so each frame lands among rows not mounted
      // before. The browser stops at 0, which ends the loop.
      scroller.scrollTop -= 9000;
      await frames(1);
    }
    await expect.element(page.getByTestId("row-0")).toBeInViewport();
    expect(watch.mostRows).toBeLessThan(100);
  });
});

describe("scrolls of its own", () => {
  it("brings a far row to rest, and gives up when that row goes", async () => {
    const { scroller, list, set, items, reports } = await openList(0, 5000);
    await list.scrollToIndex(1000, { viewPosition: 1, animated: true });
    expect(Math.abs(bodyBox(1000).bottom - scroller.getBoundingClientRect().bottom)).toBeLessThanOrEqual(1);
    // Not awaited, so that its target can be removed while the scroll is on its way.
    const seek = list.scrollToIndex(3000, { viewPosition: 0.5, animated: true });
    set({ items: items().toSpliced(3000, 1) });
    await expect(seek).rejects.toThrow();
    expect(reports).not.toContain("scroll by person");
  });

  it("glides to the end although the end moves meanwhile", async () => {
    const { scroller, list, set, items } = await openList(0, 200);
    list.scrollToOffset(0, false);
    list.scrollToEnd(true);
    // The target becomes row 204, which didn't exist when the glide was ordered.
    set({ items: [...items(), ...range(200, 205)] });
    await expect.poll(list.isMoving).toBe(false);
    expect(Math.abs(bodyBox(204).bottom - scroller.getBoundingClientRect().bottom)).toBeLessThanOrEqual(1);
  });

  it.each([
    ["a command", (_: HTMLElement, list: TimelineListHandle) => list.scrollToEnd(true)],
    [
      "the End key",
      (scroller: HTMLElement) =>
        scroller.dispatchEvent(new KeyboardEvent("keydown", { key: "End", cancelable: true })),
    ],
    ["a key that leads to a row", (_, list) => list.revealItem(199, { top: 0, bottom: 0 })],
  ])(
    "ends a person's glide by %s, whatever is still reported of it, and yields to the next one",
    async (_, goToEnd) => {
      const { scroller, list } = await openList(0, 200);
      // Without a wheel event before it, such a change stands for what is still reported of the
      // earlier glide.
      const scroll = (way: number) => {
        scroller.scrollTop += way;
        return frames(1);
      };
      const turn = () => scroller.dispatchEvent(new WheelEvent("wheel"));
      turn();
      await scroll(-1000);
      goToEnd(scroller, list);
      await scroll(-300);
      await expect.poll(list.isMoving).toBe(false);
      const end = scroller.getBoundingClientRect().bottom;
      expect(Math.abs(bodyBox(199).bottom - end)).toBeLessThanOrEqual(1);
      turn();
      await scroll(-100);
      // After a new turn of the wheel the list must leave the person's 100 pixels alone, so the
      // last row ends that far below the edge.
      expect(Math.abs(bodyBox(199).bottom - end - 100)).toBeLessThanOrEqual(1);
    },
  );
});

it("lets a keyboard enter, walk and leave, and keeps the focus of a row that is far away or deleted", async () => {
  const { scroller, set, items } = await openList(0, 300);
  const focused = () => document.activeElement?.textContent;
  (page.getByText("Before").element() as HTMLElement).focus();
  await userEvent.tab();
  // The rows are one stop for the Tab key, entered from above at the newest; the arrows walk among
  // them.
  expect(focused()).toBe("299");
  await userEvent.keyboard("{ArrowUp>20/}");
  expect(focused()).toBe("279");
  await expect.element(page.getByTestId("row-279")).toBeInViewport();
  await userEvent.tab();
  expect(focused()).toBe("After");
  await userEvent.tab({ shift: true });
  // Coming back leads to the row that was left, not to the newest.
  expect(focused()).toBe("279");

  scroller.scrollTop = 0;
  await expect.element(page.getByTestId("row-0")).toBeInViewport();
  // Row 279 is far outside the window by now and has to stay mounted to keep the focus.
  expect(focused()).toBe("279");
  await userEvent.keyboard("{Enter}");
  await expect.element(page.getByTestId("row-279")).toBeInViewport();
  await userEvent.keyboard("{ArrowDown}");
  await expect.element(page.getByTestId("row-280")).toBeInViewport();
  // Takes away 260 to 280, the focused row among them; the next one that stays is 281.
  set({ items: items().filter(({ id }) => Number(id) < 260 || Number(id) > 280) });
  await expect.poll(focused).toBe("281");
  await userEvent.keyboard("{PageUp>2/}");
  // How far a page goes depends on the viewport, so only a bound is checked.
  const above = Number(focused());
  expect(above).toBeLessThan(280);
  await expect.element(page.getByTestId(`row-${above}`)).toBeInViewport();
  await userEvent.keyboard("{Home}");
  await expect.element(page.getByTestId("row-0")).toBeInViewport();
  await userEvent.tab({ shift: true });
  expect(focused()).toBe("Before");

  // The preview of a combination gives the focus back once the combined message has come.
  const source = page.getByTestId("row-1").element() as HTMLElement;
  source.focus();
  (page.getByText("Before").element() as HTMLElement).focus();
  set({ items: [...items(), { id: "combined", height: 77 }] });
  await frames(2);
  source.focus();
  // Row 2 would be the nearest to stay, yet the focus has to go to the message that came while it
  // was outside the list.
  set({ items: items().filter(({ id }) => id !== "1") });
  await expect.poll(focused).toBe("combined");
});
