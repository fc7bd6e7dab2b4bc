/*
 * Keeps the state of the trash sheet in one store and turns what is asked of it into database
 * commands. Listings arrive through load, and show fits the selection and the conversation being
 * read to them. Restoring and erasing both run through inBatches, which the busy flag limits to
 * one run at a time; erasing goes through a confirmation first. open has to be called to get the
 * first listing and to follow later changes.
 */
import { confirm } from "@/design/alerts/confirm";
import { feelSuccess, feelWarning } from "@/design/haptics";
import { CONVERSATION_SELECTION_MAX } from "@/domain";
import { batchesOf } from "@/lib/batchesOf";
import { oneRunAtATime } from "@/lib/oneRunAtATime";
import { createStore } from "@/lib/store";
import { assetKeeping } from "@/media/assetKeeping";
import { clearUnlistedPictures } from "@/media/tray/keptPages";
import { announce } from "@/platform/announce";
import {
  type DatabaseClient,
  purgeExpiredTrash,
  purgeTrashedConversations,
  restoreTrashed,
  type TrashedConversation,
} from "@/repositories/client";
import { alertFailure } from "@/shell/alertFailure";
import { assetRemoval } from "@/shell/maintenance";
import { type CountKey, countText } from "@/strings/counts";
import { currentAppLanguage } from "@/strings/language";
import { recycleBinTexts } from "@/strings/web/recycleBin";

export interface RecycleBinState {
  /** Null until the first listing has arrived. */
  list: readonly TrashedConversation[] | null;
  /** The last listing failed; `list` is the one before. */
  failed: boolean;
  /** A restore or an erasure is running. */
  busy: boolean;
  /** Null outside selection mode. */
  selected: ReadonlySet<string> | null;
  /**
   * Null when nothing is being read. show also clears it once its id has left the list.
   */
  reading: TrashedConversation | null;
}

export type RecycleBin = ReturnType<typeof createRecycleBin>;

const words = () => currentAppLanguage().strings;

/** What the Recycle Bin's sheet knows and does. Nothing here rejects. */
export function createRecycleBin(db: DatabaseClient) {
  const state = createStore<RecycleBinState>({
    list: null,
    failed: false,
    busy: false,
    selected: null,
    reading: null,
  });
  // Read anew at each call, so code that continues after an await works with the current state and
  // not with the one it started from.
  const now = state.getSnapshot;
  const update = (change: Partial<RecycleBinState>) => state.set({ ...now(), ...change });
  // The purges run on this client, restoring on the plain one. assetRemoval is spread last, so its
  // members win over those of the same name in db.
  const removal = { ...db, ...assetRemoval(db, assetKeeping) };

  /** What isn't in the list can be neither selected nor read; a selection that loses its last one ends. */
  function show(list: readonly TrashedConversation[]): void {
    const { selected, reading } = now();
    const ids = new Set(list.map(({ id }) => id));
    const stillSelected = selected && new Set([...selected].filter((id) => ids.has(id)));
    // A selection of a and b becomes just b when a leaves the list, and null when both do. One
    // that was already empty stays an empty set, so a reload doesn't end a selection mode in which
    // nothing has been picked yet.
    update({
      list,
      failed: false,
      selected: selected?.size && !stillSelected?.size ? null : stillSelected,
      reading: reading && ids.has(reading.id) ? reading : null,
    });
  }

  const load = oneRunAtATime(async (isOutdated) => {
    // A failure becomes null, which is distinct from an empty trash: an empty array is truthy and
    // goes to show.
    const list = await db.trash.listTrashedConversations().catch(() => null);
    // Checked before either update, so an outdated run changes neither the list nor the failure
    // flag.
    if (isOutdated()) return;
    if (list) show(list);
    else update({ failed: true });
  });

  /** A command takes only so many conversations; each finished batch leaves the list. */
  async function inBatches(
    ids: readonly string[],
    command: (batch: string[]) => Promise<unknown>,
    announcement: string,
  ) {
    // No await stands between this check and setting busy, so two quick calls can't both pass. An
    // empty list of ids ends here without feedback or announcement.
    if (ids.length === 0 || now().busy) return;
    update({ busy: true });
    let done = 0;
    try {
      for (const batch of batchesOf(ids, CONVERSATION_SELECTION_MAX)) {
        await command(batch);
        done += batch.length;
        // The list is read again after each command, because a load may have replaced it during
        // the await.
        show((now().list ?? []).filter(({ id }) => !batch.includes(id)));
      }
      feelSuccess();
      announce(announcement);
    } catch (error) {
      const { strings, tag } = currentAppLanguage();
      // The first failing batch ends the loop. If it is the very first, done is 0 and nothing was
      // finished; if it is the second of three, the first stays done and the advice says that the
      // work is unfinished.
      const advice = done === 0 ? strings.trashFailed : recycleBinTexts(tag).unfinished;
      void alertFailure(error, strings.trashTitle, advice);
    }
    // Reached after success and after a caught failure alike; without it, no further restore or
    // erasure could start.
    update({ busy: false });
  }

  // The ids are settled when the question is asked, so a conversation trashed while the dialog is
  // open isn't erased with them. inBatches checks busy once more, as another command may have
  // started by the time of the answer.
  function askToErase(ids: readonly string[], message: string, action: string, announcement: string): void {
    if (ids.length === 0 || now().busy) return;
    const purge = async (batch: string[]) => {
      await purgeTrashedConversations(removal, batch);
      // Starts once the batch is purged; the next batch doesn't wait for it.
      void clearUnlistedPictures();
    };
    feelWarning();
    confirm(
      { title: words().trashTitle, message, action, destructive: true },
      () => void inBatches(ids, purge, announcement),
    );
  }

  return {
    state,

    /** Erases what has expired, lists the rest, and follows changes until the returned function is called. */
    open(): () => void {
      // Listing comes after the purge so that expired conversations don't show up first. load is
      // given for both outcomes: a failed purge must not keep the list from appearing.
      void purgeExpiredTrash(removal).then(load, load);
      return db.events.subscribe(({ type }) => {
        if (type.startsWith("conversation.")) void load();
      });
    },

    retry(): Promise<void> {
      update({ failed: false });
      return load();
    },

    read: (reading: TrashedConversation | null) => update({ reading }),
    startSelecting: () => update({ selected: new Set() }),
    endSelecting: () => update({ selected: null }),

    // Works on a copy, so the set in the earlier snapshot stays as it was. Outside selection mode
    // the copy of null is an empty set, so a toggle also starts the mode. Taking out the last id
    // leaves an empty set and the mode goes on, unlike in show.
    toggle(id: string): void {
      const selected = new Set(now().selected);
      if (!selected.delete(id)) selected.add(id);
      update({ selected });
    },

    restore(ids: readonly string[]): Promise<void> {
      return inBatches(
        ids,
        (conversationIds) => restoreTrashed(db, { conversationIds }),
        countText(words(), "conversationsRestored", ids.length),
      );
    },

    erase(ids: readonly string[]): void {
      const said = (key: CountKey) => countText(words(), key, ids.length);
      askToErase(ids, said("eraseConversations"), words().trashDeleteNow, said("conversationsErased"));
    },

    // Before the first listing there are no ids, and askToErase returns without asking.
    eraseAll(): void {
      const { trashEmptyQuestion, trashEmptyAction, trashEmptied } = words();
      askToErase(now().list?.map(({ id }) => id) ?? [], trashEmptyQuestion, trashEmptyAction, trashEmptied);
    },
  };
}
