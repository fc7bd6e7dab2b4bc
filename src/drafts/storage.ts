import type {
  Draft,
  DraftRepository,
  EditSession,
  EditSessionRepository,
  FocusDraftRepository,
  MessageRepository,
} from "@/repositories/client";
import type { ComposeDraft, EditState, FocusContent } from "./content";
import type { JournalRecord } from "./journalRecord";
import type { WaitingText } from "./types";

export type DraftErrorPhase = "hydrate" | "persist";

/** The rows that a session starts from. */
export interface StoredRows {
  draft: Draft | null;
  editSession: EditSession | null;
}

/** What a journal record adds to the rows. An absent part leaves its row as it is. */
export interface RecoveredDrafts {
  compose?: ComposeDraft;
  edit?: EditState | null;
  focusDrafts: FocusContent[];
  waitingTexts: readonly WaitingText[];
  /** The latest time that the record or a focus draft's row bears. The clock may have been set back since. */
  updatedAt: number;
}

/** Where sessions keep their drafts. */
export interface DraftStorage {
  drafts: Pick<DraftRepository, "getDraft" | "upsertDraft" | "deleteDraft">;
  editSessions: Pick<EditSessionRepository, "getEditSession" | "upsertEditSession" | "deleteEditSession">;
  /** Without it no focus can be opened. */
  focusDrafts?: Pick<
    FocusDraftRepository,
    "getFocusDraft" | "upsertFocusDraft" | "deleteFocusDraft" | "listOrphans"
  >;
  /** Without it a restored edit takes all of its text as newly typed. */
  messages?: Pick<MessageRepository, "getMessage">;
  /** Judges a record that an earlier page left in the journal. */
  recover?(conversationId: string, record: JournalRecord, rows: StoredRows): Promise<RecoveredDrafts>;
  onError?(phase: DraftErrorPhase, conversationId: string, error: unknown): void;
}
