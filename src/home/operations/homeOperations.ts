import { showBanner } from "@/design/banner/banners";
import { CONVERSATION_SELECTION_MAX, resolveTypedSyntax } from "@/domain";
import { batchesOf } from "@/lib/batchesOf";
import { nameOf } from "@/lib/errors";
import { createStore } from "@/lib/store";
import { announce } from "@/platform/announce";
import {
  type ConversationRowVM,
  type DatabaseClient,
  restoreTrashed,
  trashConversations,
} from "@/repositories/client";
import { alertFailure } from "@/shell/alertFailure";
import { countText } from "@/strings/counts";
import { currentAppLanguage } from "@/strings/language";
import type { StringKey } from "@/strings/table";
import type { ConversationList } from "../list/conversationList";

const UNDO_MS = 6000;

interface OperationsState {
  /** An empty conversation or copies are being made; one of them at a time. */
  busy: boolean;
  /** The rows that are being duplicated, pinned, archived or deleted. */
  busyIds: readonly string[];
}

function createProgress() {
  return {
    state: createStore<OperationsState>({ busy: false, busyIds: [] }),
    /** What is on its way to the trash. A second request for it would find it gone, and fail. */
    leaving: new Set<string>(),
    /** Several copies on their way. What they are made of goes only afterwards. */
    copies: null as { of: readonly string[]; ended: Promise<unknown> } | null,
  };
}

/** The archive has a home of its own, and what was begun in one goes on in the other. */
const progresses = new WeakMap<DatabaseClient, ReturnType<typeof createProgress>>();

const text = (key: StringKey) => currentAppLanguage().strings[key];

/** Whether the work succeeded; an alert reports a failure. */
async function attempt(work: () => Promise<unknown>, title: StringKey, body?: StringKey): Promise<boolean> {
  try {
    await work();
    return true;
  } catch (error) {
    await alertFailure(error, text(title), body && text(body));
    return false;
  }
}

export type HomeOperations = ReturnType<typeof createHomeOperations>;

/**
 * What the home does to conversations. Nothing here rejects, and a request that finds its guard held is dropped. A
 * deletion has none: it was confirmed, and whatever else runs may take long.
 */
export function createHomeOperations(
  db: DatabaseClient,
  { reload, pinOptimistically }: Pick<ConversationList, "reload" | "pinOptimistically">,
) {
  const { conversations } = db;
  const progress = progresses.get(db) ?? createProgress();
  progresses.set(db, progress);
  const { state, leaving } = progress;
  const update = (change: Partial<OperationsState>) => state.set({ ...state.getSnapshot(), ...change });

  async function whileBusy(work: () => Promise<boolean>): Promise<boolean> {
    if (state.getSnapshot().busy) return false;
    update({ busy: true });
    const done = await work();
    update({ busy: false });
    return done;
  }

  const hold = (ids: readonly string[]) => update({ busyIds: [...state.getSnapshot().busyIds, ...ids] });
  const release = (ids: readonly string[]) =>
    update({ busyIds: state.getSnapshot().busyIds.filter((id) => !ids.includes(id)) });

  async function onRow(id: string, operation: () => Promise<unknown>, failure: StringKey): Promise<boolean> {
    if (state.getSnapshot().busyIds.includes(id)) return false;
    hold([id]);
    const done = await attempt(operation, failure, "nothingChanged");
    // After a failure too: it takes back a pin that was shown ahead.
    const reloaded = reload();
    if (done) await reloaded;
    release([id]);
    return done;
  }

  async function deleteMany(chosen: readonly string[], onDone = () => {}): Promise<boolean> {
    const ids = chosen.filter((id) => !leaving.has(id));
    if (ids.length === 0) return false;
    for (const id of ids) leaving.add(id);
    hold(ids);
    const work = async () => {
      const { copies } = progress;
      if (copies?.of.some((id) => ids.includes(id))) await copies.ended;
      // Nothing goes unless all are there.
      for (const batch of batchesOf(ids, CONVERSATION_SELECTION_MAX)) {
        const { actions } = await db.selection.getConversationSelection(batch);
        if (!actions.delete.available) throw new RangeError(actions.delete.reason);
      }
      await trashConversations(db, { conversationIds: ids });
      onDone();
      await reload();
    };
    const done = await attempt(work, "deleteConversationsFailed", "refreshAndRetry");
    for (const id of ids) leaving.delete(id);
    release(ids);
    return done;
  }

  function offerUndo(id: string): void {
    const content = { text: text("movedToTrash"), lifetimeMs: UNDO_MS };
    async function restore(): Promise<void> {
      banner.update({ ...content, undo, busyLabel: text("trashRestore") });
      const work = () => restoreTrashed(db, { conversationIds: [id] });
      const done = await attempt(work, "trashTitle", "trashFailed");
      banner.close();
      if (!done) return;
      announce(text("trashRestored"));
      await reload();
    }
    const undo = { label: text("undo"), hint: text("undoTrashHint"), onPress: restore };
    const banner = showBanner({ topic: "trash", ...content, undo });
    // It would pass for that of a later deletion, and what has left the bin can't be restored from there.
    const stopWatching = db.events.subscribe(({ type, conversationId }) => {
      const hasLeft = conversationId === id && /^conversation\.(restored|purged)$/.test(type);
      if (type !== "conversation.deleted" && !hasLeft) return;
      stopWatching();
      banner.close();
    });
  }

  async function createWith(title: string, note: string): Promise<string> {
    if (!note.trim()) return (await conversations.createConversation({ title })).id;
    const { text, marks } = resolveTypedSyntax(note, []);
    return db.startConversation({ title, text, marks });
  }

  /** Answers the id of what was made, once the list holds it. */
  async function make(
    work: () => Promise<string>,
    title: StringKey,
    body?: StringKey,
  ): Promise<string | null> {
    let madeId: string | null = null;
    const makeAndList = async () => {
      madeId = await work();
      await reload();
    };
    await whileBusy(() => attempt(makeAndList, title, body));
    return madeId;
  }

  return {
    state,

    createEmpty(): Promise<string | null> {
      return make(
        async () => (await conversations.createConversation({})).id,
        "createFailed",
        "nothingChanged",
      );
    },

    /** Like `duplicate`, for a caller that goes on to the copy. */
    async makeCopy(conversationId: string): Promise<string | null> {
      const id = await make(
        async () => (await db.duplicateConversation({ conversationId })).conversation.id,
        "duplicateFailed",
      );
      if (id) announce(text("duplicatedAnnouncement"));
      return id;
    },

    /**
     * Answers the new conversation's id. Where the first note can't be stored, no conversation is made. Nothing else
     * that runs keeps a note from being stored, so whoever asks must see to it that this happens once.
     */
    async create(title: string, note: string): Promise<string | null> {
      let createdId: string | null = null;
      const work = async () => {
        createdId = await createWith(title, note);
      };
      if (await attempt(work, "firstNoteFailed", "firstNotePreserved")) void reload();
      return createdId;
    },

    togglePin({ id, pinned }: ConversationRowVM): Promise<boolean> {
      if (pinned) return onRow(id, () => conversations.unpinConversation(id), "unpinFailed");
      const pin = () => {
        pinOptimistically(id);
        return conversations.pinConversation(id);
      };
      return onRow(id, pin, "pinFailed");
    },

    toggleArchive({ id, archived }: ConversationRowVM): Promise<boolean> {
      if (archived) return onRow(id, () => conversations.unarchiveConversation(id), "unarchiveFailed");
      return onRow(id, () => conversations.archiveConversation(id), "archiveFailed");
    },

    async duplicate(conversationId: string): Promise<void> {
      const done = await onRow(
        conversationId,
        () => db.duplicateConversation({ conversationId }),
        "duplicateFailed",
      );
      if (done) announce(text("duplicatedAnnouncement"));
    },

    /**
     * One after the other. What is deleted meanwhile is passed over; a failure stops the rest, and the copies made
     * before it stay. `onDone` gets those that need no further try.
     */
    async duplicateMany(ids: readonly string[], onDone: (ids: readonly string[]) => void): Promise<void> {
      if (ids.length === 0 || state.getSnapshot().busy) return;
      const work = async () => {
        let gone = 0;
        let done = 0;
        try {
          for (const conversationId of ids) {
            await db.duplicateConversation({ conversationId }).catch((error) => {
              if (nameOf(error) !== "ConversationNotFoundError") throw error;
              gone += 1;
            });
            done += 1;
          }
        } finally {
          onDone(ids.slice(0, done));
        }
        const { strings } = currentAppLanguage();
        if (gone < ids.length) announce(countText(strings, "conversationsDuplicated", ids.length - gone));
      };
      const working = work();
      progress.copies = { of: ids, ended: working.catch(() => {}) };
      await whileBusy(() => attempt(() => working, "duplicateFailed"));
      await reload();
    },

    /** Moves one conversation to the trash, without a question, and offers to undo that. */
    async deleteOne(id: string): Promise<boolean> {
      const done = await deleteMany([id]);
      if (done) offerUndo(id);
      return done;
    },

    deleteMany,
  };
}
