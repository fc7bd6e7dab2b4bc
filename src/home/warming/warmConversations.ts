import { loadConversationMarks, peekConversationMarks } from "@/conversation/marks/conversationMarks";
import { loadChatChrome } from "@/conversation/screen/chrome/chatChrome";
import { loadLatestItems, TIMELINE_PAGE_SIZE } from "@/conversation/timeline/data/latestItems";
import {
  loadConversationEvents,
  peekConversationEvents,
} from "@/conversation/timeline/events/conversationEvents";
import { isTransitionOpen } from "@/diagnostics/transitionProbes";
import { warmChatMedia } from "@/media/files/warmChatMedia";
import { warmMentions } from "@/message/mentions";
import { systemTimers, type Timers } from "@/platform/timers";
import type { DatabaseClient, TimelineProjectionRepository } from "@/repositories/client";
import { canOpenAtOnce } from "../row/opening";

/** As many conversations as the read caches hold. */
export const WARM_MAX = 64;

const FIRST_STEP_MS = 400;
const TRANSITION_CHECK_MS = 250;
const AFTER_LOAD_MS = 120;

function load(db: DatabaseClient, timeline: TimelineProjectionRepository, id: string): Promise<unknown> {
  return Promise.all([
    loadLatestItems(db.events, timeline, id, TIMELINE_PAGE_SIZE).then((items) =>
      Promise.all([warmChatMedia(items), warmMentions(db, items)]),
    ),
    loadChatChrome(db, id),
    loadConversationMarks(db.events, db.marks, id),
    loadConversationEvents(db.events, db.conversationEvents, id),
  ]);
}

/**
 * Reads the first conversations ahead, one at a time and never during a transition, so that they open at once.
 * Returns a function that stops the pass. It never fails: a screen loads what it lacks by itself.
 */
export function warmConversations(
  db: DatabaseClient,
  timeline: TimelineProjectionRepository,
  conversationIds: readonly string[],
  timers: Timers = systemTimers,
): () => void {
  const waiting = conversationIds.slice(0, WARM_MAX);
  let cancelStep = () => {};

  function stepIn(delayMs: number): void {
    if (waiting.length > 0) cancelStep = timers.after(delayMs, step);
  }

  function step(): void {
    const id = isTransitionOpen() ? undefined : waiting.shift();
    const pause = () => stepIn(AFTER_LOAD_MS);
    if (id === undefined) stepIn(TRANSITION_CHECK_MS);
    else if (canOpenAtOnce(id) && peekConversationMarks(id) && peekConversationEvents(id)) stepIn(0);
    else load(db, timeline, id).then(pause, pause);
  }

  stepIn(FIRST_STEP_MS);
  return () => {
    waiting.length = 0;
    cancelStep();
  };
}
