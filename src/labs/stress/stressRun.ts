/*
 * Measures how sending copes with a burst of messages. `run` awaits each send in turn and times
 * it, while `sample` independently measures how late a short timer fires. Both fill arrays that
 * are summarized once the aftermath has passed.
 */
import { renderCounts } from "@/diagnostics/performanceProbes";
import { MAX_MESSAGE_LENGTH } from "@/domain";
import { monotonicNow } from "@/platform/idle";
import { systemTimers } from "@/platform/timers";
import { errorName } from "../errorName";
import { formatStress, summarizeStress } from "./stressReport";

const FILLER =
  "Lorem ipsum dolor sit amet, consectetur adipiscing elit, sed do eiusmod tempor incididunt ut labore et dolore magna aliqua. ";
/**
 * Whole repeats keep the wall at least 20 characters under the limit, enough for the nine of "wall
 * one ".
 */
const WALL = FILLER.repeat(Math.floor((MAX_MESSAGE_LENGTH - 20) / FILLER.length));
const TICK_MS = 25;
/** Lets the last draws count. */
const AFTERMATH_MS = 1500;

const cellRenders = () => renderCounts.get("message_cell") ?? 0;

/** Sends a long text, `count` short ones and a long one, and reports one line. Returns a function that cancels it. */
export function startStress(
  sendText: (text: string) => Promise<unknown>,
  count: number,
  report: (line: string) => void,
  timers = systemTimers,
): () => void {
  const sendMs: number[] = [];
  const stallMs: number[] = [];
  let cancelled = false;
  let stopSampling = () => {};

  // A tick that fires after 85ms records a stall of 60ms. Each tick replaces `stopSampling`, which
  // must cancel the newest timer.
  function sample() {
    const from = monotonicNow();
    stopSampling = timers.after(TICK_MS, () => {
      stallMs.push(Math.max(0, monotonicNow() - from - TICK_MS));
      sample();
    });
  }

  // A rejected send records no time and ends the run.
  async function send(text: string) {
    const from = monotonicNow();
    await sendText(text);
    sendMs.push(monotonicNow() - from);
  }

  async function run(): Promise<string> {
    const cellsBefore = cellRenders();
    const startedAt = monotonicNow();
    await send(`wall one ${WALL}`);
    for (let index = 0; index < count && !cancelled; index++) await send(`burst ${index}`);
    await send(`wall two ${WALL}`);
    await new Promise<void>((resolve) => timers.after(AFTERMATH_MS, resolve));
    const totalMs = monotonicNow() - startedAt;
    return formatStress(
      summarizeStress(sendMs, stallMs, totalMs, cellRenders() - cellsBefore, 2 * WALL.length),
    );
  }

  sample();
  // The catch stands before the `then`, so a failure also stops the sampler and becomes a report
  // line.
  void run()
    .catch((error: unknown) => `STRESS FAILED ${errorName(error)} sends=${sendMs.length}`)
    .then((line) => {
      stopSampling();
      if (!cancelled) report(line);
    });
  return () => {
    cancelled = true;
    stopSampling();
  };
}
