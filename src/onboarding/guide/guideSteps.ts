export type GuideStep =
  "start" | "await-first" | "await-reply" | "await-continue" | "await-mark" | "await-rename" | "done";

/** What an event in the guide's conversation means to the guide. */
export type GuideSignal =
  | { kind: "own-message"; reply: boolean; continuation: boolean }
  | { kind: "marked" }
  | { kind: "renamed"; title: string | null };

const LINES = {
  start: ["guideHello", "guideHow"],
  "await-reply": ["guideFirstOk", "guideReply"],
  "await-continue": ["guideReplyOk", "guideContinue"],
  "await-mark": ["guideContinueOk", "guideMark"],
  "await-rename": ["guideMarkOk", "guideRename"],
  done: ["guideDone"],
} as const satisfies Partial<Record<GuideStep, readonly string[]>>;

/** The key of a line in the string tables. */
export type GuideLine = (typeof LINES)[keyof typeof LINES][number] | "guideSummary";

/** What the guide says as it comes to a step. A stored step may be any text. */
export function linesOnEnter(step: string): readonly GuideLine[] {
  return Object.hasOwn(LINES, step) ? LINES[step as keyof typeof LINES] : [];
}

/** The next step if the signal is what this one waits for, else the same. */
export function advance<Step extends string>(step: Step, signal: GuideSignal): Step | GuideStep {
  switch (signal.kind) {
    case "own-message":
      if (step === "await-first" && !signal.reply && !signal.continuation) return "await-reply";
      if (step === "await-reply" && signal.reply) return "await-continue";
      return step === "await-continue" && signal.continuation ? "await-mark" : step;
    case "marked":
      return step === "await-mark" ? "await-rename" : step;
    case "renamed":
      return step === "await-rename" && signal.title?.trim() ? "done" : step;
  }
}
