import type { DomainEvent } from "@/domain";
import { advance, type GuideLine, type GuideSignal, linesOnEnter } from "./guideSteps";

export interface GuideRunnerOptions {
  conversationId: string;
  localUserId: string;
  /** The stored step to resume from. */
  initialStep: string;
  say(line: GuideLine): Promise<unknown>;
  readMessage(id: string): Promise<{ authorId: string; reply: boolean; continuation: boolean } | null>;
  readTitle(): Promise<string | null>;
  persist(step: string): void;
  wasSaid(key: string): boolean;
  markSaid(key: string): void;
  onError(error: unknown): void;
  /** Asks the screen to open the title's editor. */
  onRename(): void;
  onDone(reason: "finished" | "skipped"): void;
  /** The pause before a line. */
  pause(): Promise<void>;
}

/** `start`, `handle` and `skip` run one after the other, so that an event during a pause waits and isn't lost. */
export interface GuideRunner {
  readonly step: string;
  start(): Promise<void>;
  handle(event: DomainEvent): Promise<void>;
  skip(): Promise<void>;
  /** A line that is being posted is still recorded; nothing else happens afterwards. */
  stop(): void;
}

export function createGuideRunner(options: GuideRunnerOptions): GuideRunner {
  let step = options.initialStep;
  let stopped = false;
  let queue = Promise.resolve();

  function enqueue(work: () => Promise<void>): Promise<void> {
    queue = queue
      .then(() => (stopped ? undefined : work()))
      .catch(() => {
        // A message or title that can't be read leaves the step as it is; the next event tries again.
      });
    return queue;
  }

  /** Answers whether the line was posted. The guide goes on either way. */
  async function post(line: GuideLine): Promise<boolean> {
    try {
      await options.say(line);
      return true;
    } catch (error) {
      options.onError(error);
      return false;
    }
  }

  async function sayLines(): Promise<void> {
    for (const [index, line] of linesOnEnter(step).entries()) {
      const key = `${step}:${line}`;
      if (stopped || options.wasSaid(key)) continue;
      if (step !== "start" || index > 0) await options.pause();
      if (!stopped && (await post(line))) options.markSaid(key);
    }
  }

  function moveTo(next: string): void {
    step = next;
    options.persist(next);
  }

  async function signalOf(event: DomainEvent): Promise<GuideSignal | null> {
    if (event.conversationId !== options.conversationId) return null;
    if (event.type === "message.marked") return { kind: "marked" };
    if (event.type === "conversation.updated") return { kind: "renamed", title: await options.readTitle() };
    if (event.type !== "message.created") return null;
    const message = await options.readMessage(event.messageId);
    if (message?.authorId !== options.localUserId) return null;
    return { kind: "own-message", reply: message.reply, continuation: message.continuation };
  }

  return {
    get step() {
      return step;
    },
    start: () =>
      enqueue(async () => {
        if (step !== "start") return;
        await sayLines();
        if (!stopped) moveTo("await-first");
      }),
    handle: (event) =>
      enqueue(async () => {
        if (step === "start" || step === "done") return;
        const signal = await signalOf(event);
        const next = signal ? advance(step, signal) : step;
        if (stopped || next === step) return;
        moveTo(next);
        await sayLines();
        if (stopped) return;
        if (next === "await-rename") options.onRename();
        if (next === "done") options.onDone("finished");
      }),
    skip: () =>
      enqueue(async () => {
        if (step === "done") return;
        moveTo("done");
        await post("guideSummary");
        if (!stopped) options.onDone("skipped");
      }),
    stop() {
      stopped = true;
    },
  };
}
