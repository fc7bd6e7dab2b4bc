import type { Page } from "playwright-core";

interface TraceEvent {
  name: string;
  pid: number;
  tid: number;
  /** Microseconds, like the two durations; `tdur` leaves out the time in which the thread wasn't running. */
  ts: number;
  dur?: number;
  tdur?: number;
}

export interface Frame {
  /** Milliseconds of script, with the layouts that it forced. */
  script: number;
  /** The page called `performance.mark` with the name asked for. */
  marked: boolean;
}

const CATEGORIES = ["devtools.timeline", "v8.execute", "blink.user_timing"];
const SCRIPT = new Set(["FunctionCall", "EventDispatch", "TimerFire", "FireAnimationFrame", "RunMicrotasks"]);
const FRAME_END = "PrePaint";

/** The frames that the page's main thread drew during the action, from a DevTools trace. It must set the mark. */
export async function traceFrames(
  page: Page,
  mark: string,
  action: () => Promise<unknown>,
): Promise<Frame[]> {
  const session = await page.context().newCDPSession(page);
  const events: TraceEvent[] = [];
  session.on("Tracing.dataCollected", ({ value }) => events.push(...(value as unknown as TraceEvent[])));
  await session.send("Tracing.start", {
    traceConfig: { includedCategories: CATEGORIES, excludedCategories: ["*"] },
  });
  await action();
  await Promise.all([
    new Promise((done) => session.once("Tracing.tracingComplete", done)),
    session.send("Tracing.end"),
  ]);
  await session.detach();

  const main = events.find(({ name }) => name === mark);
  const onMain = events.filter(({ pid, tid }) => pid === main?.pid && tid === main.tid);
  const frames: Frame[] = [];
  let frame = { script: 0, marked: false };
  let countedUntil = 0;
  for (const { name, ts, dur = 0, tdur = dur } of onMain.sort(
    (a, b) => a.ts - b.ts || (b.dur ?? 0) - (a.dur ?? 0),
  )) {
    if (name === mark) frame.marked = true;
    // What runs inside a counted event is part of it.
    if (ts < countedUntil) continue;
    if (SCRIPT.has(name)) {
      frame.script += tdur / 1000;
      countedUntil = ts + dur;
    } else if (name === FRAME_END) {
      frames.push(frame);
      frame = { script: 0, marked: false };
    }
  }
  return frames;
}
