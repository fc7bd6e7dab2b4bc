/*
 * Connects the guide's runner to the database, the stored preferences, the screen and the timers.
 * Conversation events go to the runner, which answers by posting lines, storing steps and, at the
 * end, scheduling the way out. The caller gets `skip` and a `stop` that ends all of it.
 */
import { diagnostics } from "@/diagnostics/diagnostics";
import { together } from "@/lib/listen";
import type { Timers } from "@/platform/timers";
import type { DatabaseClient } from "@/repositories/client";
import {
  readGuide,
  readGuideSaid,
  readOnboardingDone,
  writeGuide,
  writeGuideSaid,
  writeOnboardingDone,
} from "@/shell/firstLaunch/preferences";
import { createGuideRunner } from "./guideRunner";
import type { GuideLine } from "./guideSteps";

const PAUSE_MS = 1300;
/** Time to read the last line. */
const LEAVE_AFTER_MS = 1800;

export type GuideDatabase = Pick<
  DatabaseClient,
  "localUserId" | "events" | "guide" | "messages" | "conversations"
>;

export interface GuideScreen {
  /** In the language of this moment. */
  textOf(line: GuideLine): string;
  onStep(step: string): void;
  onRename(): void;
  leaveTo(path: "/" | "/onboarding-storage"): void;
}

/** Runs the guide in its conversation from the stored step on, until it is stopped. */
export function runGuide(db: GuideDatabase, conversationId: string, screen: GuideScreen, timers: Timers) {
  // Fixed at the start, because storing "done" sets the very flag that is read here. Read later,
  // it would always give "/".
  const exit = readOnboardingDone() ? "/" : "/onboarding-storage";
  const said = new Set(readGuideSaid());
  let cancelLeave = () => {};

  const runner = createGuideRunner({
    conversationId,
    localUserId: db.localUserId,
    initialStep: readGuide()?.step ?? "done",
    // The text is looked up when the line is posted, after its pause, so a language changed in
    // between counts.
    say: (line) => db.guide.say({ conversationId, text: screen.textOf(line) }),
    async readMessage(id) {
      const message = await db.messages.getMessage(id);
      if (!message) return null;
      const { authorId, relation, continuation } = message;
      return { authorId, reply: relation !== null, continuation: continuation !== null };
    },
    readTitle: async () => (await db.conversations.getConversation(conversationId))?.title ?? null,
    persist(step) {
      // With a finished guide in an unfinished first launch, the home would send every start back here.
      if (step === "done") writeOnboardingDone(true);
      writeGuide({ conversationId, step });
      screen.onStep(step);
    },
    wasSaid: (key) => said.has(key),
    // `add` returns the set itself, so the stored list holds the earlier keys as well as the new
    // one.
    markSaid: (key) => writeGuideSaid([...said.add(key)]),
    onError: (error) => diagnostics.report("onboarding_guide_failed", error),
    onRename: screen.onRename,
    onDone() {
      cancelLeave = timers.after(LEAVE_AFTER_MS, () => screen.leaveTo(exit));
    },
    // Stopping doesn't cancel a pause; the runner checks for a stop once it is over.
    pause: () => new Promise((resolve) => timers.after(PAUSE_MS, resolve)),
  });
  // Listening begins before the start, so that an action during the opening lines is queued behind
  // them.
  const stopListening = db.events.subscribe((event) => void runner.handle(event));
  void runner.start();
  // `cancelLeave` is wrapped because `onDone` replaces it later; passed directly, the empty first
  // function would be called and the route would still change.
  return { skip: runner.skip, stop: together(stopListening, runner.stop, () => cancelLeave()) };
}
