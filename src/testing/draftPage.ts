import { type DraftDatabase, openComposerDraftStore } from "@/drafts/openDraftStore";
import type { DraftJournal } from "@/platform/storage/draftJournal";
import { openTestDatabase } from "./database";
import { createHeldTimers } from "./heldTimers";

/** How calls reach the database from a page. */
interface Line {
  /** Names of the operations that fail. */
  failing: Set<string>;
  /** Before a call is run, and before its answer arrives. */
  runDelayMs: number;
  answerDelayMs: number;
}

export type DraftNotebook = Awaited<ReturnType<typeof openDraftNotebook>>;
export type DraftPage = Awaited<ReturnType<DraftNotebook["openPage"]>>;

/**
 * A real notebook with one conversation of two messages, and a journal; both outlive the pages opened on them.
 * Only what was copied of the journal outlives the browser.
 */
export async function openDraftNotebook() {
  const { db, driver, clock } = await openTestDatabase();
  const { id: conversationId } = await db.conversations.createConversation();
  const first = await db.sendMessage({ conversationId, text: "first" });
  const second = await db.sendMessage({ conversationId, text: "second" });
  const records = new Map<string, string>();
  let copied = new Map<string, string>();
  let copySoon = () => {};
  const copyNow = () => {
    copied = new Map(records);
  };
  const journal: DraftJournal = {
    conversationIds: () => [...records.keys()],
    read: (id) => records.get(id) ?? null,
    write(id, record) {
      records.set(id, record);
      copySoon();
    },
    remove(id) {
      records.delete(id);
      copyNow();
    },
    copyNow,
  };

  let stopHearing = () => {};

  /** A page dies by being left alone: nothing of it runs unless its `wait` is called. */
  async function openPage(failing: string[] = []) {
    stopHearing();
    clock.advance(1_000);
    const { timers, wait } = createHeldTimers(clock);
    copySoon = () => void timers.after(1_000, copyNow);
    const line: Line = { failing: new Set(failing), runDelayMs: 0, answerDelayMs: 0 };
    const calls: string[] = [];
    const errors: string[] = [];
    const pause = (ms: number) => ms > 0 && new Promise<void>((resolve) => timers.after(ms, resolve));

    function overLine<Members extends object>(members: Members): Members {
      return new Proxy({} as Members, {
        get:
          (_, name: string) =>
          async (...args: unknown[]) => {
            calls.push(name);
            await pause(line.runDelayMs);
            if (line.failing.has(name)) throw new Error(`${name} failed`);
            const answer = await Reflect.apply(Reflect.get(members as object, name), members, args);
            await pause(line.answerDelayMs);
            return answer;
          },
      });
    }

    const database: DraftDatabase = {
      selection: db.selection,
      portable: db.portable,
      messages: overLine(db.messages),
      drafts: overLine(db.drafts),
      editSessions: overLine(db.editSessions),
      focusDrafts: overLine(db.focusDrafts),
      events: {
        subscribe(listener) {
          stopHearing = db.events.subscribe(listener);
          return stopHearing;
        },
      },
    };
    const store = await openComposerDraftStore(database, {
      journal,
      timers,
      now: clock.now,
      onError: (phase) => errors.push(phase),
    });
    const session = store.session(conversationId);
    const { sendMessage, editMessage } = overLine(db);
    const writes = () => calls.filter((name) => /^(upsert|delete)/.test(name));
    return {
      store,
      session,
      shown: session.getSnapshot,
      sendMessage,
      editMessage,
      line,
      wait,
      writes,
      errors,
    };
  }

  return {
    db,
    driver,
    clock,
    conversationId,
    first: first.id,
    second: second.id,
    records,
    /** Leaves the journal as old as its copy. */
    killBrowser() {
      records.clear();
      for (const [id, record] of copied) records.set(id, record);
    },
    openPage,
    /** A page whose session has read its drafts. */
    async openReadyPage(failing?: string[]) {
      const page = await openPage(failing);
      await page.wait();
      return page;
    },
    storedDraft: () => db.drafts.getDraft(conversationId),
    storedFocusText: async (messageId: string, kind?: "reply" | "continue") =>
      (await db.focusDrafts.getFocusDraft(conversationId, messageId, kind))?.text ?? null,
  };
}
