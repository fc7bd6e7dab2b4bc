import { Storage } from "@/platform/storage/keyValue";

const KEY = "orvelline.newConversation.draft";

export interface NewConversationDraft {
  title: string;
  note: string;
}

/** The record of the last write; after a clear, what was committed or discarded. */
let lastRecord: string | null = null;
let cleared = false;

/** What the storage refused to hold, so that the next sheet has it all the same. */
let refused: { record: string | null } | null = null;

const textOf = (value: unknown) => (typeof value === "string" ? value : "");

function store(record: string | null): boolean {
  try {
    if (record === null) Storage.removeItemSync(KEY);
    else Storage.setItemSync(KEY, record);
    refused = null;
  } catch {
    refused = { record };
  }
  return refused === null;
}

/** Null when there is none, or none that can be read. */
export function readNewConversationDraft(): NewConversationDraft | null {
  try {
    const stored = JSON.parse((refused ? refused.record : Storage.getItemSync(KEY)) ?? "");
    const draft = { title: textOf(stored.title), note: textOf(stored.note) };
    return draft.title || draft.note ? draft : null;
  } catch {
    return null;
  }
}

/**
 * Keeps both texts as typed, unless they are the very ones just cleared: a closing sheet would bring those back.
 * False when the storage refused them.
 */
export function writeNewConversationDraft(title: string, note: string): boolean {
  const record = title || note.trim() ? JSON.stringify({ title, note }) : null;
  if (cleared && record === lastRecord) return true;
  cleared = false;
  lastRecord = record;
  return store(record);
}

export function clearNewConversationDraft(): void {
  cleared = true;
  store(null);
}
