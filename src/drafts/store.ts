import type { DomainEvent, DomainEventBus } from "@/domain";
import { systemTimers, type Timers } from "@/platform/timers";
import { createSession } from "./session";
import { createSessionCore, type SessionCore, type SessionOptions } from "./sessionCore";
import type { DraftStorage } from "./storage";
import type { ComposerSession } from "./types";

export const DRAFT_PERSIST_DEBOUNCE_MS = 350;

export type ComposerDraftStoreOptions = DraftStorage &
  Partial<SessionOptions> & {
    /** Without it only the next page finds the focus drafts of messages that have gone. */
    events?: Pick<DomainEventBus, "subscribe">;
  };

/** The unsent text of every conversation. There must be only one per notebook: its memory is the truth. */
export interface ComposerDraftStore {
  /** The same session for a conversation as long as the store lives. */
  session(conversationId: string): ComposerSession;
  /**
   * Writes the journal before it returns, so the page may die right after the call. Then writes every
   * session to the database, and settles when each has been tried. Never rejects.
   */
  flushAll(): Promise<void>;
  /** Flushes; after that no timer writes any more. */
  dispose(): Promise<void>;
}

export function createComposerDraftStore(options: ComposerDraftStoreOptions): ComposerDraftStore {
  const { debounceMs = DRAFT_PERSIST_DEBOUNCE_MS, timers = systemTimers, now = Date.now } = options;
  const entries = new Map<string, { core: SessionCore; session: ComposerSession }>();
  let disposed = false;
  const timersUntilDisposed: Timers = {
    after: (delayMs, task) => (disposed ? () => {} : timers.after(delayMs, task)),
  };

  function onEvent(event: DomainEvent): void {
    if (event.type === "message.deleted" || event.type === "merge.created")
      entries.get(event.conversationId)?.core.lookForOrphans();
    if (event.type === "conversation.purged") entries.get(event.conversationId)?.core.journal.end();
  }
  const unsubscribe = options.events?.subscribe(onEvent);

  async function flushAll() {
    await Promise.allSettled([...entries.values()].map(({ session }) => session.flush()));
  }

  return {
    session(conversationId) {
      const known = entries.get(conversationId);
      if (known) return known.session;
      const core = createSessionCore(conversationId, {
        ...options,
        debounceMs,
        now,
        timers: timersUntilDisposed,
      });
      const session = createSession(core);
      entries.set(conversationId, { core, session });
      return session;
    },
    flushAll,
    async dispose() {
      await flushAll();
      disposed = true;
      unsubscribe?.();
      for (const { core } of entries.values()) {
        core.schedule.cancelTimers();
        core.journal.cancelTimer();
      }
    },
  };
}
