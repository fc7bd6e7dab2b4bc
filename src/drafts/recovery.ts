import { normalizeMarks } from "@/domain";
import type { FocusDraftRepository, MessageRepository, SelectionRepository } from "@/repositories/client";
import { clearSent } from "./afterSend";
import {
  type ComposeLink,
  focusKey,
  isBlank,
  isSameContent,
  isSameLink,
  NO_COMPOSE,
  storedContent,
} from "./content";
import { returnCarry } from "./focusCarry";
import { isUnread, joinTyped, storedCompose } from "./hydration";
import type { JournalRecord } from "./journalRecord";
import { createSessionState, noteRowTime, type SessionState } from "./sessionState";
import { recoverSideTexts } from "./sideText";
import type { RecoveredDrafts, StoredRows } from "./storage";

/** What is read to find out how far the database got before a page died. */
export interface RecoverySource {
  selection: Pick<SelectionRepository, "getConversationSelection">;
  messages: Pick<MessageRepository, "getMessage">;
  focusDrafts: Pick<FocusDraftRepository, "getFocusDraft">;
}

/**
 * Whether the row holds something that was written after the record. Never asked of text that is unread: a row
 * is written only once it has been read, so it is the older one even if the clock was set back since.
 */
function isAhead<Row extends { text: string | null; updatedAt: number }>(
  row: Row | null,
  record: JournalRecord,
): row is Row {
  return !record.unread && row !== null && row.updatedAt > record.at && row.text !== record.writing;
}

/** The session as it was, with its focus closed and its send ended the way the database saw it end. */
async function resume(
  { messages }: RecoverySource,
  conversationId: string,
  record: JournalRecord,
): Promise<SessionState> {
  const { outgoing, carry } = record;
  const state = createSessionState(conversationId);
  state.compose = record.compose ?? NO_COMPOSE;
  state.carry = carry;
  state.newestRowAt = record.at;
  for (const draft of record.focusDrafts) state.pendingFocusWrites.set(focusKey(draft), draft);

  if (outgoing && outgoing.from !== "edit" && (await messages.getMessage(outgoing.id)))
    clearSent(state, outgoing, outgoing.id);
  return state;
}

/** A focus draft's row that is newer than the record replaces its text, also in a carry. */
async function takeNewerFocusRows(
  source: RecoverySource,
  state: SessionState,
  record: JournalRecord,
): Promise<void> {
  const targets: ComposeLink[] = [
    ...state.pendingFocusWrites.values(),
    ...(state.carry ? [state.carry] : []),
  ];
  for (const target of targets.filter((target) => !isUnread(state, target))) {
    const row = await source.focusDrafts.getFocusDraft(state.conversationId, target.messageId, target.kind);
    noteRowTime(state, row);
    if (!isAhead(row, record)) continue;
    state.pendingFocusWrites.delete(focusKey(target));
    if (state.carry && isSameLink(state.carry, target))
      state.carry = { ...state.carry, offScreen: storedContent(row) };
  }
}

/** No row may name an erased message: its write would be refused and retried for ever. */
async function forgetErasedTargets({ messages }: RecoverySource, state: SessionState): Promise<void> {
  const { link } = state.compose;
  if (link && !(await messages.getMessage(link.messageId))) state.compose = { ...state.compose, link: null };
  for (const [key, draft] of state.pendingFocusWrites) {
    if (!(await messages.getMessage(draft.messageId))) state.pendingFocusWrites.delete(key);
  }
}

async function recoverEdit({ messages }: RecoverySource, record: JournalRecord, rows: StoredRows) {
  const { edit, outgoing } = record;
  if (isAhead(rows.editSession, record)) return undefined;
  if (!edit) return edit;
  const message = await messages.getMessage(edit.messageId);
  // Its words go to the composer when it is written.
  if (message?.deletedAt !== null) return edit;
  const { text, marks = [] } = message;
  const stored = { text: text ?? "", marks: normalizeMarks(marks, text ?? "") };
  // Words typed after the press stand only in the edit, so with them it stays open.
  const wasSaved =
    outgoing?.from === "edit" && edit.text === outgoing.text && isSameContent(outgoing.saved, stored);
  return wasSaved ? null : edit;
}

/** What a journal record holds that the database lacks. Only reads, so it can be repeated after any failure. */
export async function recoverDrafts(
  source: RecoverySource,
  conversationId: string,
  record: JournalRecord,
  rows: StoredRows,
): Promise<RecoveredDrafts> {
  const recovered = await recoverRecord(source, conversationId, record, rows);
  if (!record.unread) return recovered;
  const { leftOver } = record.unread;
  return joinUnread(
    leftOver && (await recoverDrafts(source, conversationId, leftOver, rows)),
    recovered,
    rows,
  );
}

/** Puts what a page typed before it had read the stored drafts behind those, or behind what was left over then. */
function joinUnread(
  before: RecoveredDrafts | null,
  typed: RecoveredDrafts,
  rows: StoredRows,
): RecoveredDrafts {
  const stored = before?.compose ?? storedCompose(rows.draft) ?? NO_COMPOSE;
  const { compose = null } = typed;
  const focusDrafts = new Map(before?.focusDrafts.map((draft) => [focusKey(draft), draft]));
  for (const draft of typed.focusDrafts) {
    const earlier = draft.unread && focusDrafts.get(focusKey(draft));
    focusDrafts.set(focusKey(draft), earlier ? { ...earlier, ...joinTyped(null, earlier, draft) } : draft);
  }
  return {
    compose: compose
      ? { ...joinTyped(null, stored, compose), link: compose.link ?? stored.link }
      : before?.compose,
    edit: typed.edit === undefined ? before?.edit : typed.edit,
    focusDrafts: [...focusDrafts.values()],
    waitingTexts: [...typed.waitingTexts, ...(before?.waitingTexts ?? [])],
    updatedAt: Math.max(typed.updatedAt, before?.updatedAt ?? 0),
  };
}

async function recoverRecord(
  source: RecoverySource,
  conversationId: string,
  record: JournalRecord,
  rows: StoredRows,
): Promise<RecoveredDrafts> {
  // A conversation in the trash may come back, and its drafts with it; only an erased one has no use for them.
  const { entries } = await source.selection.getConversationSelection([conversationId]);
  if (entries[0]?.invalidReason === "not_found") return { focusDrafts: [], waitingTexts: [], updatedAt: 0 };
  const state = await resume(source, conversationId, record);
  const composeHolds = record.compose !== undefined && !isAhead(rows.draft, record);
  await takeNewerFocusRows(source, state, record);
  // The compose draft is written again only after a carry has come back.
  if (composeHolds) returnCarry(state);
  // Words from beside the composer are then added to the row.
  else if (!record.unread) state.compose = storedCompose(rows.draft) ?? NO_COMPOSE;
  const beside = await recoverSideTexts(source.messages, state, record);
  await forgetErasedTargets(source, state);
  return {
    compose: isBlank(state.compose.text) ? NO_COMPOSE : state.compose,
    edit: beside.edit ?? (await recoverEdit(source, record, rows)),
    focusDrafts: [...state.pendingFocusWrites.values()],
    waitingTexts: beside.waitingTexts,
    updatedAt: state.newestRowAt,
  };
}
