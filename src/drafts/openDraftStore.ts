import { type DraftJournal, draftJournal } from "@/platform/storage/draftJournal";
import type { DatabaseClient } from "@/repositories/client";
import { type RecoverySource, recoverDrafts } from "./recovery";
import { type ComposerDraftStore, type ComposerDraftStoreOptions, createComposerDraftStore } from "./store";

export type DraftDatabase = RecoverySource &
  Required<Pick<ComposerDraftStoreOptions, "drafts" | "editSessions" | "focusDrafts" | "events">> & {
    portable: Pick<DatabaseClient["portable"], "lostConversations">;
  };

/**
 * Leaves the records of a notebook that the browser has lost alone, until a message is written in this one. A restore
 * brings their conversations back, and words that a full disk refused stand nowhere else.
 */
async function withoutLost(journal: DraftJournal, { portable }: DraftDatabase): Promise<DraftJournal> {
  const ids = journal.conversationIds();
  const lost = new Set(ids.length > 0 ? await portable.lostConversations(ids).catch(() => []) : []);
  return {
    ...journal,
    conversationIds: () => ids.filter((id) => !lost.has(id)),
    read: (id) => (lost.has(id) ? null : journal.read(id)),
    remove: (id) => void (lost.has(id) || journal.remove(id)),
  };
}

/**
 * The store of an open notebook, with everything that the last page left in the journal written to the
 * database. Never rejects: what can't be replayed now stays in the journal and is retried by its session.
 */
export async function openComposerDraftStore(
  database: DraftDatabase,
  options: Pick<ComposerDraftStoreOptions, "onError" | "journal" | "timers" | "now"> = {},
): Promise<ComposerDraftStore> {
  const journal = await withoutLost(options.journal ?? draftJournal, database);
  const store = createComposerDraftStore({
    ...options,
    journal,
    drafts: database.drafts,
    editSessions: database.editSessions,
    focusDrafts: database.focusDrafts,
    messages: database.messages,
    events: database.events,
    recover: (conversationId, record, rows) => recoverDrafts(database, conversationId, record, rows),
  });
  for (const conversationId of journal.conversationIds()) store.session(conversationId);
  await store.flushAll();
  return store;
}
