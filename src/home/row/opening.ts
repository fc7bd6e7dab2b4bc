import { loadConversationMarks } from "@/conversation/marks/conversationMarks";
import { loadChatChrome, peekChatChrome } from "@/conversation/screen/chrome/chatChrome";
import {
  loadLatestItems,
  peekLatestItems,
  prefetchLatestItems,
  TIMELINE_PAGE_SIZE,
} from "@/conversation/timeline/data/latestItems";
import { loadConversationEvents } from "@/conversation/timeline/events/conversationEvents";
import { systemTimers, type Timers } from "@/platform/timers";
import type { DatabaseClient, TimelineProjectionRepository } from "@/repositories/client";

const LONGEST_WAIT_MS = 500;

const ignore = () => {};

/** Whether the conversation screen could draw its first frame without asking the database. */
export function canOpenAtOnce(conversationId: string): boolean {
  return Boolean(peekLatestItems(conversationId, TIMELINE_PAGE_SIZE) && peekChatChrome(conversationId));
}

/** Warms what the conversation screen reads besides its messages and its chrome. */
export function prefetchChatExtras(db: DatabaseClient | null, conversationId: string): void {
  if (!db) return;
  loadConversationMarks(db.events, db.marks, conversationId).catch(ignore);
  loadConversationEvents(db.events, db.conversationEvents, conversationId).catch(ignore);
}

/** Starts the reads of the conversation screen, so that they run between a finger's arrival and its release. */
export function prefetchConversation(
  db: DatabaseClient | null,
  timeline: TimelineProjectionRepository | undefined,
  conversationId: string,
): void {
  prefetchLatestItems(db?.events, timeline, conversationId, TIMELINE_PAGE_SIZE);
  // Before the extras, because the screen waits for it.
  loadChatChrome(db, conversationId).catch(ignore);
  prefetchChatExtras(db, conversationId);
}

/** Calls `open` exactly once: when the first frame's data is held, when a read of it fails, or after 500 ms. */
export function openWhenWarm(
  db: DatabaseClient | null,
  timeline: TimelineProjectionRepository | undefined,
  conversationId: string,
  open: (conversationId: string) => void,
  timers: Timers = systemTimers,
): void {
  if (!db || !timeline || canOpenAtOnce(conversationId)) {
    open(conversationId);
    return;
  }
  const loaded = Promise.all([
    loadLatestItems(db.events, timeline, conversationId, TIMELINE_PAGE_SIZE),
    loadChatChrome(db, conversationId),
  ]);
  const overdue = new Promise<void>((resolve) => timers.after(LONGEST_WAIT_MS, resolve));
  void Promise.race([loaded.catch(ignore), overdue]).then(() => open(conversationId));
}
