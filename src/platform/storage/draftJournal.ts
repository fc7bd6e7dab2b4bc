import { copyStorageNow, Storage, storageKeys } from "./keyValue";

/**
 * One record of unsent text for each conversation. Synchronous, so a record is safe even when the browser
 * ends the page in the next moment. Never throws: the database stays the place where drafts are kept.
 */
export interface DraftJournal {
  conversationIds(): string[];
  read(conversationId: string): string | null;
  write(conversationId: string, record: string): void;
  remove(conversationId: string): void;
  /** Brings the records to their file before any command that is posted later, instead of within a second. */
  copyNow(): void;
}

const PREFIX = "orvelline.journal.draft.";

/** The storage may be full, blocked, or sealed because another tab has the notebook now. */
function unlessRefused<Result>(access: () => Result): Result | null {
  try {
    return access();
  } catch {
    return null;
  }
}

export const draftJournal: DraftJournal = {
  conversationIds: () =>
    (unlessRefused(storageKeys) ?? [])
      .filter((key) => key.startsWith(PREFIX))
      .map((key) => key.slice(PREFIX.length)),
  read: (conversationId) => unlessRefused(() => Storage.getItemSync(PREFIX + conversationId)),
  write: (conversationId, record) =>
    void unlessRefused(() => Storage.setItemSync(PREFIX + conversationId, record)),
  remove: (conversationId) => void unlessRefused(() => Storage.removeItemSync(PREFIX + conversationId)),
  copyNow: copyStorageNow,
};
