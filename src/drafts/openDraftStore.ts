import { draftJournal } from "@/platform/storage/draftJournal";
import { type RecoverySource, recoverDrafts } from "./recovery";
import { type ComposerDraftStore, type ComposerDraftStoreOptions, createComposerDraftStore } from "./store";

export type DraftDatabase = RecoverySource &
  Required<Pick<ComposerDraftStoreOptions, "drafts" | "editSessions" | "focusDrafts" | "events">>;

/**
 * The store of an open notebook, with everything that the last page left in the journal written to the
 * database. Never rejects: what can't be replayed now stays in the journal and is retried by its session.
 */
export async function openComposerDraftStore(
  database: DraftDatabase,
  options: Pick<ComposerDraftStoreOptions, "onError" | "journal" | "timers" | "now"> = {},
): Promise<ComposerDraftStore> {
  const { journal = draftJournal } = options;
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
