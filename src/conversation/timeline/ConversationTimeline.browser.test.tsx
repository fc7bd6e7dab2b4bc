/*
 * Drives the conversation timeline in a browser over a test database and measures where its rows
 * stand, in pixels. A test opens a conversation, may then break or delay its copy of the timeline
 * repository, and renders with `show`; later changes go in through `set`, the database or
 * simulated input. The geometry helpers read the DOM afresh at each call, so a position to compare
 * with must be stored before the change. Positions may differ by one pixel, and whatever takes
 * time to settle is polled or given a few frames.
 */
import { createRef } from "react";
import { describe, expect, it, onTestFinished, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { dayLongBannerEdge } from "@/design/banner/lastingBanner";
import { renderCounts } from "@/diagnostics/performanceProbes";
import { createStore, type Store } from "@/lib/store";
import { useStore } from "@/lib/useStore";
import { runAfterInteractions } from "@/platform/idle";
import { en } from "@/strings/tables/en";
import { openTestConversation } from "@/testing/conversation";
import { createCountingIds } from "@/testing/database";
import { touch } from "@/testing/finger";
import { fingersOn } from "@/testing/fingers";
import { frames } from "@/testing/frames";
import { watchList } from "@/testing/listWatch";
import { holdLongTimers } from "@/testing/longTimers";
import { spyActionsHost } from "@/testing/messageActionsHost";
import { renderWithHosts } from "@/testing/render";
import { WithDatabase } from "@/testing/WithDatabase";
import { MessageActionsContext } from "../cell/contexts";
import { ConversationTimeline } from "./ConversationTimeline";
import { ANCHOR_TIMEOUT_MS } from "./scroll/targetAnchor";
import type { ConversationTimelineProps, TimelineFollowHandle } from "./timelineProps";

/**
 * The height covered by the header and by the dock alike. In the usual 800 high list, rows are in
 * clear view from 100 to 700.
 */
const INSET = 100;
/**
 * Gives each conversation of this file its own prefix for ids: t0, t1 and so on.
 */
let opened = 0;

type Inputs = ConversationTimelineProps & { height?: number };

/**
 * Subscribes to the store, so that a later `set` changes the props of the mounted timeline instead
 * of mounting another. The height goes to the wrapper and does not reach the timeline.
 */
function Screen({ inputs }: { inputs: Store<Inputs> }) {
  const { height = 800, ...props } = useStore(inputs);
  return (
    <div style={{ display: "flex", height }}>
      <ConversationTimeline {...props} />
    </div>
  );
}

async function openTimeline(count: number) {
  // The caches of the page go by the conversation's id.
  const notebook = await openTestConversation({ ids: createCountingIds(`t${opened++}`) });
  const { db, conversationId } = notebook;
  const ids: string[] = [];
  // Sent one after another, so that `ids[n]` belongs to "Note n". The filler repeats 0 to 8 times:
  // Note 8 has eight, Note 9 none again, which gives texts of different lengths.
  for (let n = 0; n < count; n++)
    ids.push((await notebook.send(`Note ${n} ${"and so on ".repeat(n % 9)}`)).id);
  // A copy, so that a test can replace one method and leave `db.timeline` working. Copying the
  // originals back into this same object mends it, because the rendered tree holds this object.
  const repository = { ...db.timeline };
  const followHandleRef = createRef<TimelineFollowHandle>();
  const host = spyActionsHost();
  const spies = { onFollowingChange: vi.fn() };
  const fixed = {
    ...spies,
    conversationId,
    followHandleRef,
    topContentInset: INSET,
    bottomContentInset: INSET,
  };
  const inputs = createStore<Inputs>(fixed);
  // Merges into the current inputs: a target or a height that was set earlier stays until it is
  // named again.
  const set = (more: Partial<Inputs>) => inputs.set({ ...inputs.getSnapshot(), ...more });
  return {
    ...notebook,
    ...spies,
    ids,
    onAction: host.run,
    onOpenContinueCard: host.openThought,
    repository,
    set,
    // The cast hides the null that the ref holds before the timeline has mounted, so call this
    // after `show`.
    handle: () => followHandleRef.current as TimelineFollowHandle,
    async show(first: Partial<Inputs> = {}) {
      set(first);
      await renderWithHosts(
        <WithDatabase db={{ ...db, timeline: repository }}>
          <MessageActionsContext value={host}>
            <Screen inputs={inputs} />
          </MessageActionsContext>
        </WithDatabase>,
      );
      // A failed first load gives a retry button instead of a list. Waiting for the list alone
      // would hang in the tests that make that load fail.
      await expect
        .element(page.getByTestId("timeline-list").or(page.getByRole("button", { name: en.retry })))
        .toBeInTheDocument();
      await frames(2);
    },
  };
}

const scroller = () => page.getByTestId("timeline-list").element() as HTMLElement;
/**
 * 0 at the very end. With 2000 of content, a height of 800 and a scroll position of 1100, it gives
 * 100.
 */
const fromEnd = () => Math.round(scroller().scrollHeight - scroller().clientHeight - scroller().scrollTop);
/**
 * Null, despite the cast, while the row is not in the DOM; some tests wait for just that to
 * change.
 */
const rowOf = (id?: string) => scroller().querySelector(`[data-key="${id}"]`) as HTMLElement;
/**
 * Measured from the list's upper edge, not from the start of its content, so rows added above
 * leave the value alone if the list holds its place. 100 is right below the header.
 */
const topOf = (id?: string) => rowOf(id).getBoundingClientRect().top - scroller().getBoundingClientRect().top;
/**
 * The focus may be on something inside a row, hence the search upwards. Undefined when it is
 * outside all rows.
 */
const focusedId = () => document.activeElement?.closest<HTMLElement>("[data-key]")?.dataset.key;
const isShown = () => getComputedStyle(scroller()).opacity === "1";
/**
 * A matcher to put inside `toEqual`, which also works with `expect.poll`: `near(0)` accepts -1 to
 * 1.
 */
const near = (value: number) =>
  expect.toSatisfy((actual: number) => Math.abs(actual - value) <= 1, `${value} ± 1`);

/** Sends the event at once: one of the list's timers may still run before the browser's own. */
async function scrollUp(by: number) {
  // A negative `by` goes down. The browser stops at either end, so a large number such as 5000
  // means as far as the rows go.
  scroller().scrollTop -= by;
  scroller().dispatchEvent(new Event("scroll"));
  await frames(2);
}

describe("following", () => {
  it("keeps the end in view through a send, an edit, a keyboard and a growing dock", async () => {
    const { show, send, set, db, onFollowingChange } = await openTimeline(60);
    await show();
    // The list, too, waits for this before it draws the rows out of sight.
    await new Promise<void>(runAfterInteractions);
    // Counted after the idle work, or the rows drawn late would be charged to the message sent
    // next.
    const drawn = renderCounts.get("message_cell") ?? 0;
    const sent = await send("New");
    await expect.element(page.getByText("New")).toBeInTheDocument();
    expect(fromEnd()).toEqual(near(0));
    // One new message may cost two cell renders at the most; drawing the other rows again would
    // exceed that at once.
    expect((renderCounts.get("message_cell") ?? 0) - drawn).toBeLessThanOrEqual(2);
    await db.editMessage({ messageId: sent.id, text: `Longer${"\nline".repeat(6)}` });
    await expect.element(page.getByText(/^Longer/)).toBeInTheDocument();
    expect(fromEnd()).toEqual(near(0));
    set({ height: 500 });
    await frames(2);
    expect(fromEnd()).toEqual(near(0));
    set({ bottomContentInset: 220 });
    await frames(1);
    await expect.poll(fromEnd).toEqual(near(0));
    // A single call proves that following was not lost for a moment during any of the changes
    // above.
    expect(onFollowingChange.mock.calls).toEqual([[true]]);
  });

  it.each([
    ["the dock empties", 60, { bottomContentInset: 40 }],
    ["the dock grows under a few rows", 2, { bottomContentInset: 160 }],
    ["a message takes up the event before it", 60, null],
  ])("eases the rows from where they stood when %s", async (_, count, change) => {
    const { show, send, set, db, conversationId, clock, ids } = await openTimeline(count);
    // Leaves an event as the last row, beneath the message whose position is measured.
    await db.conversations.renameConversation(conversationId, "Plans");
    await show();
    await expect.element(page.getByText(/^Conversation renamed/)).toBeInViewport();
    const top = () => rowOf(ids.at(-1)).getBoundingClientRect().top;
    const before = top();
    // The spy still calls the real `animate`, so its first result is the running animation, which
    // the test can then wind to either end.
    const starts = vi.spyOn(scroller().parentElement as HTMLElement, "animate");
    clock.advance();
    if (change) set(change);
    else await send("New");
    await expect.poll(() => starts.mock.results).toHaveLength(1);
    const glide: Animation = starts.mock.results[0]?.value;
    // At time 0 the rows must appear where they stood before the change, although the list has its
    // new layout already. Setting the time makes this independent of how fast the machine is.
    glide.currentTime = 0;
    expect(top()).toEqual(near(before));
    glide.finish();
    expect(fromEnd()).toEqual(near(0));
  });

  it("moves nothing for a reader 100 above the end, until asked to", async () => {
    const { show, send, set, ids, handle, onFollowingChange } = await openTimeline(60);
    await show();
    await scrollUp(100);
    expect(onFollowingChange).toHaveBeenLastCalledWith(false);
    const top = topOf(ids[55]);
    await send("New");
    // Takes height away at the bottom. The row's distance from the upper edge must stay as it was,
    // for this and for the new message.
    set({ height: 500 });
    await expect.element(page.getByText("New")).toBeInTheDocument();
    await frames(2);
    expect(topOf(ids[55])).toEqual(near(top));
    await scrollUp(2500);
    expect(handle().glideToLatest()).toBe(true);
    await expect.poll(fromEnd).toEqual(near(0));
    expect(onFollowingChange).toHaveBeenLastCalledWith(true);
  });

  it("leads a reader of old messages to the guide's new line, once no finger holds them", async () => {
    const { show, set, db, conversationId, clock, ids } = await openTimeline(60);
    await show();
    async function hear(text: string) {
      clock.advance();
      await db.guide.say({ conversationId, text });
      await expect.element(page.getByText(text)).toBeInTheDocument();
    }
    await scrollUp(400);
    const fingers = fingersOn(rowOf(ids[50]));
    const top = topOf(ids[50]);
    // The finger stays down while the guide speaks. The three frames below give a wrong movement
    // time to show before the position is compared.
    fingers.put(1, 0, 0);
    await hear("Well done");
    await frames(3);
    expect(topOf(ids[50])).toEqual(near(top));
    fingers.lift(1);
    await expect.poll(fromEnd).toEqual(near(0));

    await scrollUp(400);
    // The second way to be held up: the line arrives while the timeline is inactive, and the list
    // goes to it once it is active again.
    set({ active: false });
    await hear("Now continue");
    set({ active: true });
    await expect.poll(fromEnd).toEqual(near(0));
  });

  it.each([0, 3])("has reached the end for a reader of old messages when %i are left", async (left) => {
    const { show, db, remove, ids, onFollowingChange } = await openTimeline(12);
    await show();
    await scrollUp(5000);
    expect(onFollowingChange).toHaveBeenLastCalledWith(false);
    // With 3 left, messages 3 to 11 go one at a time. The reader does not scroll, so the report of
    // having reached the end must come from the shrinking content.
    for (const id of ids.slice(left)) {
      await remove({ id });
      await frames(1);
    }
    await expect.poll(() => onFollowingChange.mock.lastCall).toEqual([true]);
    // The remaining messages grow to twelve lines each, which shows that the list really follows
    // again and has not just reported it. With 0 left there is nothing to edit.
    for (const id of ids.slice(0, left)) await db.editMessage({ messageId: id, text: "Line\n".repeat(12) });
    await expect.poll(fromEnd).toEqual(near(0));
  });

  it("goes on where all fits, also after a message was unfolded or the screen was turned", async () => {
    const { show, send, set, handle } = await openTimeline(1);
    await send("Line\n".repeat(18));
    await show();
    await page.getByText(en.showMoreText).click();
    await expect.element(page.getByText(en.showLessText)).toBeInTheDocument();
    await expect.poll(() => handle().isFollowingLatest()).toBe(true);
    set({ height: 300 });
    await frames(2);
    // At a height of 300 the rows no longer fit, so this scroll can leave the end.
    await scrollUp(200);
    expect(handle().isFollowingLatest()).toBe(false);
    // Everything fits again, and following must resume without a scroll by the reader.
    set({ height: 800 });
    await expect.poll(() => handle().isFollowingLatest()).toBe(true);
  });

  it("comes back from under another view to the end, or to the row that was being read", async () => {
    const { show, send, set, ids } = await openTimeline(60);
    await show({ active: false });
    await send("While covered");
    await expect.element(page.getByText("While covered")).toBeInTheDocument();
    set({ active: true });
    await expect.poll(fromEnd).toEqual(near(0));
    await scrollUp(400);
    const top = topOf(ids[50]);
    set({ active: false });
    await frames(1);
    // A scroll while the list is covered must not count as the reader's. If it did, row 50 would
    // come back 200 lower than it was left.
    await scrollUp(200);
    set({ active: true });
    await expect.poll(() => topOf(ids[50])).toEqual(near(top));
  });
});

it("keeps the keyboard's focus in view through every key, a combination, its undoing and a deletion", async () => {
  const { show, db, conversationId, ids, remove } = await openTimeline(40);
  await show();
  async function expectInView(id?: string) {
    await expect.poll(focusedId).toBe(id);
    // Focus may arrive before the scrolling has ended, so the position is read some frames later.
    // The whole row must then lie between 100 and 700.
    await frames(3);
    expect(topOf(id)).toBeGreaterThanOrEqual(INSET);
    expect(topOf(id) + rowOf(id).offsetHeight).toBeLessThanOrEqual(800 - INSET);
  }
  await userEvent.tab();
  // `>12/` holds the key for twelve presses and then releases it. From the last row, 39, thirty
  // steps up lead to 9.
  for (const [keys, index] of [
    ["{Home}", 0],
    ["{ArrowDown>12/}", 12],
    ["{End}", 39],
    ["{ArrowUp>30/}", 9],
  ] as const) {
    await userEvent.keyboard(keys);
    await expectInView(ids[index]);
  }
  // Messages 8 and 9, of which 9 has the focus. Its row is taken up by the combination, so the
  // focus has to pass to the new message.
  const sourceMessageIds = ids.slice(8, 10);
  const input = { conversationId, sourceMessageIds, text: "Both", sourceOrder: "chronological" } as const;
  const { mergeId, message } = await db.mergeMessages(input);
  await expectInView(message.id);
  await db.undoMerge({ mergeId });
  // The undoing takes away the focused row in turn, and the focus goes to the newest message, not
  // back to message 9.
  await expectInView(ids[39]);
  await userEvent.keyboard("{Home}");
  await remove({ id: ids[0] ?? "" });
  await expectInView(ids[1]);
});

it("lets the first row be scrolled from under a banner that stays all day, and moves none as that comes or goes", async () => {
  const { show, ids } = await openTimeline(20);
  await show();
  await scrollUp(5000);
  const top = topOf(ids[0]);
  // The banner's edge is shared by the whole page. Registered before the change, so that a failing
  // test does not leave it set for the next ones.
  onTestFinished(() => dayLongBannerEdge.set(0));
  dayLongBannerEdge.set(INSET + 80);
  await frames(2);
  expect(topOf(ids[0])).toEqual(near(top));
  // The banner has moved nothing, but there must now be more room above: the same scroll brings
  // the first row down to 180 or lower.
  await scrollUp(5000);
  const freed = topOf(ids[0]);
  expect(freed).toBeGreaterThanOrEqual(INSET + 80);
  dayLongBannerEdge.set(0);
  await frames(2);
  expect(topOf(ids[0])).toEqual(near(freed));
});

describe("paging", () => {
  it("offers a failed page again, and holds the rows still when it comes", async () => {
    const { show, repository, db, ids } = await openTimeline(80);
    const failing = vi.fn(() => Promise.reject(new Error("disk")));
    // Replaced before `show`, since the list may ask for older messages as soon as it is drawn.
    repository.getItemsBefore = failing;
    await show();
    const header = page.getByTestId("timeline-header-reserve").element();
    while (header.getBoundingClientRect().top < scroller().getBoundingClientRect().top) await scrollUp(600);
    await expect.element(page.getByText(en.tryLoadingAgain)).toBeInViewport();
    // Scrolling on at the failed header has not asked again by itself; the next attempt waits for
    // the button.
    expect(failing).toHaveBeenCalledOnce();
    // Started before the click, so that the whole arrival of the page is watched and not just its
    // outcome.
    const watch = watchList(scroller());
    Object.assign(repository, db.timeline);
    await page.getByText(en.tryLoadingAgain).click();
    await expect.poll(() => rowOf(ids[29])).not.toBeNull();
    await frames(3);
    expect(watch.largestShift).toBeLessThanOrEqual(1);
  });

  it("holds the rows still when a newer page takes the place of its band", async () => {
    const { show, repository, db, ids } = await openTimeline(100);
    let arrive = () => {};
    // Holds the newer page back until `arrive` is called. It then asks `db.timeline`, because
    // going through `repository` would call this function again. A second request would replace
    // the resolver of the first.
    repository.getItemsAfter = async (...asked) => {
      await new Promise<void>((resolve) => {
        arrive = resolve;
      });
      return db.timeline.getItemsAfter(...asked);
    };
    await show({ targetMessageId: ids[10] });
    await expect.poll(isShown).toBe(true);
    const band = page.getByLabelText(en.loadingNewerMessages);
    // Goes down until the band is drawn and the loaded rows end, the place where a page taking the
    // band's place could push them about.
    while (!band.query() || fromEnd() > 1) await scrollUp(-700);
    const top = topOf(ids[34]);
    arrive();
    await expect.element(band).not.toBeInTheDocument();
    await frames(3);
    expect(topOf(ids[34])).toEqual(near(top));
  });

  it("recovers from a failed load, and shows an empty conversation with its events", async () => {
    const { show, repository, db, conversationId } = await openTimeline(0);
    await db.conversations.renameConversation(conversationId, "Plans");
    repository.getLatestItems = () => Promise.reject(new Error("disk"));
    const onPresentationReady = vi.fn();
    await show({ onPresentationReady });
    // Readiness is reported for the failed load too, so whoever waits for it is not left waiting
    // behind an error.
    expect(onPresentationReady).toHaveBeenCalledOnce();
    Object.assign(repository, db.timeline);
    await page.getByRole("button", { name: en.retry }).click();
    await expect.element(page.getByText(en.noMessagesTitle)).toBeInViewport();
    await expect.element(page.getByText("Conversation renamed to “Plans”")).toBeVisible();
  });
});

describe("a target", () => {
  /** The rows that have been lit so far: on a slow machine a light may go out between two looks. */
  function watchLights() {
    // Collects and forgets nothing, so a light that has gone out still counts. Call this before
    // the target is set, or an early light may be missed.
    const lit = new Set<string | undefined>();
    const observer = new MutationObserver(() => {
      for (const light of page.getByTestId("message-target-highlight").elements())
        lit.add(light.closest<HTMLElement>("[data-key]")?.dataset.key);
    });
    observer.observe(document.body, { childList: true, subtree: true });
    onTestFinished(() => observer.disconnect());
    return lit;
  }

  it.each([
    ["its time runs out", (giveUp: () => void) => giveUp()],
    ["the reader scrolls", () => scroller().dispatchEvent(new WheelEvent("wheel"))],
  ])("is given up, unlit, when %s", async (_, interrupt) => {
    const { show, ids } = await openTimeline(30);
    const lit = watchLights();
    holdLongTimers((delayMs, giveUp) => {
      // Recognises the target's time limit by its delay and interrupts one frame later, outside
      // the call that sets the timer.
      if (delayMs === ANCHOR_TIMEOUT_MS) requestAnimationFrame(() => interrupt(giveUp));
    });
    await show({ targetMessageId: ids[10] });
    // Giving up the target must still uncover the list, or the reader would face an empty screen.
    await expect.poll(isShown).toBe(true);
    await frames(3);
    expect([...lit]).toEqual([]);
  });

  it("opens a fifth of the visible height below the header, lit and focused, and the end is reached by pages", async () => {
    const { show, set, ids, handle, onFollowingChange } = await openTimeline(160);
    const lit = watchLights();
    // Keeps the target's time limit from running out on a slow machine, which would give the
    // target up unlit.
    holdLongTimers();
    await show({ targetMessageId: ids[130] });
    await expect.poll(() => lit).toContain(ids[130]);
    expect(topOf(ids[130])).toEqual(near(218.4));

    // A jump within the open list, far back from message 130. The list must stay visible, as the
    // opacity below confirms.
    set({ targetMessageId: ids[40], navigationRequest: 1 });
    await expect.poll(() => lit).toContain(ids[40]);
    expect(focusedId()).toBe(ids[40]);
    expect(topOf(ids[40])).toEqual(near(218.4));
    expect(isShown()).toBe(true);
    // 119 messages lie after this target, and the request to follow is declined. The end is
    // reached further down by scrolling through the pages.
    expect(handle().followLatest()).toBe(false);
    expect(onFollowingChange).not.toHaveBeenCalledWith(true);

    expect(handle().revealInPlace(ids[55] ?? "")).toBe(true);
    await expect.poll(() => lit).toContain(ids[55]);
    expect(focusedId()).toBe(ids[55]);
    // Unlike a target, a row revealed in place is centred: its middle stands at 400, half of the
    // 800 high list.
    expect(topOf(ids[55]) + rowOf(ids[55]).offsetHeight / 2).toEqual(near(400));
    while (!handle().isFollowingLatest()) await scrollUp(-700);
    await expect.element(page.getByText(/^Note 159/)).toBeInViewport();

    handle().followLatest();
    // Revealing the newest message must light it without ending the following that was just asked
    // for.
    handle().revealInPlace(ids[159] ?? "");
    await expect.poll(() => lit).toContain(ids[159]);
    expect(handle().isFollowingLatest()).toBe(true);
  });

  it("stands in its place, too, after another view came over the list on the way there", async () => {
    const { show, set, ids } = await openTimeline(160);
    const lit = watchLights();
    holdLongTimers();
    await show();
    set({ targetMessageId: ids[40], navigationRequest: 1 });
    // Catches the moment when the row is in the DOM but may not be in place yet, and covers the
    // list right then.
    while (!rowOf(ids[40])) await frames(1);
    set({ active: false });
    await expect.poll(() => lit).toContain(ids[40]);
    set({ active: true });
    await frames(4);
    expect(topOf(ids[40])).toEqual(near(218.4));
  });

  it("that was deleted gives the newest rows and a notice", async () => {
    const { show, ids, remove } = await openTimeline(3);
    await remove({ id: ids[0] ?? "" });
    holdLongTimers();
    await show({ targetMessageId: ids[0] });
    await expect.element(page.getByTestId("target-feedback-position")).toHaveTextContent(en.targetDeleted);
  });
});

describe("rows", () => {
  it("stay out of sight while a link may still grow, and are then said to be ready", async () => {
    const { show, send } = await openTimeline(2);
    await send("See example.org");
    const reports: string[] = [];
    // Reads the list's parent, which hides the rows here; `isShown` looks at the list itself.
    const opacity = () => getComputedStyle(scroller().parentElement as HTMLElement).opacity;
    await show({
      // The opacity is read inside the callback, so the report proves that the rows were still
      // hidden when they were first drawn.
      onListLoad: () => reports.push(`drawn at opacity ${opacity()}`),
      onPresentationReady: () => reports.push("ready"),
    });
    await expect.poll(opacity).toBe("1");
    expect(reports).toEqual(["drawn at opacity 0", "ready"]);
  });

  it("folds two events into one button, and keeps the end in view when it opens", async () => {
    const { show, db, conversationId, clock } = await openTimeline(30);
    await show();
    for (const title of ["One", "Two"]) {
      clock.advance();
      await db.conversations.renameConversation(conversationId, title);
    }
    await page.getByRole("button", { name: "Show 2 updates" }).click();
    await expect
      .element(page.getByTestId("timeline-event-conversation-renamed").last())
      .toHaveTextContent("Two");
    await expect.poll(fromEnd).toEqual(near(0));
  });

  it("unfolds a long message from its top, and folds it with its bottom in place", async () => {
    const { show, send, onFollowingChange } = await openTimeline(20);
    const long = await send("Many words. ".repeat(200));
    await show();
    await page.getByText(en.showMoreText).click();
    // 116, which is 16 below the header. Unfolding gives up the end, because the start of the text
    // is what one wants to read.
    await expect.poll(() => topOf(long.id)).toEqual(near(INSET + 16));
    await expect.poll(() => onFollowingChange.mock.lastCall).toEqual([false]);
    await scrollUp(-5000);
    const bottom = rowOf(long.id).getBoundingClientRect().bottom;
    await page.getByText(en.showLessText).click();
    await expect.element(page.getByText(en.showMoreText)).toBeInViewport();
    // The bottom is compared on the screen, so the text folds away above it and the reader keeps
    // the place next to the button.
    await expect.poll(() => rowOf(long.id).getBoundingClientRect().bottom).toEqual(near(bottom));
  });

  it("leads to the top of a message that is still unfolded and taller than the screen", async () => {
    const { show, send, handle } = await openTimeline(20);
    const long = await send("Many words. ".repeat(200));
    await show();
    await page.getByText(en.showMoreText).click();
    await expect.poll(() => topOf(long.id)).toEqual(near(INSET + 16));
    await scrollUp(-5000);
    handle().revealInPlace(long.id);
    // Too tall to be centred between header and dock, so its top is shown instead, at 108 and not
    // at the 116 that unfolding gives.
    await expect.poll(() => topOf(long.id)).toEqual(near(INSET + 8));
  });

  it("shows all of an unfolded message that fits between the header and the dock", async () => {
    const { show, send } = await openTimeline(20);
    const tall = await send("Line\n".repeat(18));
    await send("After it");
    await show();
    await page.getByText(en.showMoreText).click();
    await expect
      .poll(() => topOf(tall.id) + rowOf(tall.id).offsetHeight)
      .toEqual(near(scroller().clientHeight - INSET - 16));
  });

  it.each([
    [40, 0],
    [50, 1],
  ])("a swipe of %i makes %i reply requests", async (distance, requests) => {
    const { show, onAction } = await openTimeline(1);
    await show();
    // Negative, hence to the left. A distance of 40 asks for nothing and 50 asks once, so the
    // threshold lies between them.
    touch(page.getByTestId("message-canvas").element()).move(-distance, 0).lift();
    expect(onAction.mock.calls.map(([, action]) => action)).toEqual(Array(requests).fill("reply"));
  });

  it("opens a continuation card and its menu, and turns it into a checkbox in a selection", async () => {
    const { show, set, ids, carryOn, onAction, onOpenContinueCard } = await openTimeline(1);
    const step = await carryOn({ id: ids[0] ?? "" }, "And then");
    await show();
    await page.getByRole("button", { name: /2 messages\. Original: Note 0\. Latest: And then/ }).click();
    expect(onOpenContinueCard).toHaveBeenCalledExactlyOnceWith(step.id);
    await page.getByRole("button", { name: en.continuationOptions }).click();
    await page.getByRole("menuitem", { name: en.delete }).click();
    await expect.poll(() => onAction.mock.calls).toMatchObject([[{ id: step.id }, "delete"]]);

    const onToggle = vi.fn();
    set({
      selection: {
        mode: "merge",
        selected: createStore(new Map([[step.id, { ...step, combined: false }]])),
        onToggle,
      },
    });
    await page.getByRole("checkbox", { name: /Latest: And then$/, checked: true }).click();
    // The click is reported with the message and the selection is left to the owner of the store;
    // the test does not change it.
    expect(onToggle.mock.calls).toMatchObject([[{ id: step.id }]]);
  });
});
