import type { Draft } from "@/repositories/client";
import {
  type ComposeDraft,
  type ComposeLink,
  type Content,
  contentOf,
  type FocusContent,
  focusContent,
  focusKey,
  isBlank,
  isSameLink,
  joinContent,
  messageContent,
  NO_CONTENT,
  storedContent,
} from "./content";
import { knownDraft } from "./focusCarry";
import type { JournalRecord } from "./journalRecord";
import { noteRowTime, type Outgoing, type SessionState, setFocusContent } from "./sessionState";
import type { DraftStorage, RecoveredDrafts, StoredRows } from "./storage";

export function storedCompose(draft: Draft | null): ComposeDraft | null {
  if (!draft || draft.text === null) return null;
  const { mode, targetMessageId: messageId } = draft;
  const isLinked = (mode === "reply" || mode === "continue") && messageId;
  return { ...storedContent(draft), link: isLinked ? { kind: mode, messageId } : null };
}

/**
 * A quick hand types before the stored draft has arrived, and neither text may be lost. The typed one goes
 * to the end, but while it is being sent it stays in front, where the end of the send takes it out.
 */
export function joinTyped(outgoing: Outgoing | null, stored: Content, typed: Content): Content {
  return outgoing ? joinContent(typed, stored) : joinContent(stored, typed);
}

/** An edit or a link begun before the rows arrived wins over them; the difference is written next. */
function adopt(state: SessionState, { draft, editSession }: StoredRows, recovered?: RecoveredDrafts): void {
  state.savedCompose = storedCompose(draft);
  state.savedEdit = editSession && { messageId: editSession.messageId, ...storedContent(editSession) };
  noteRowTime(state, draft);
  noteRowTime(state, editSession);
  noteRowTime(state, recovered ?? null);

  state.edit ??= recovered?.edit === undefined ? state.savedEdit : recovered.edit;
  const compose = recovered?.compose ?? state.savedCompose;
  if (compose) {
    const { link } = state.compose;
    state.compose = { ...joinTyped(state.outgoing, compose, state.compose), link: link ?? compose.link };
    state.restored = !isBlank(compose.text);
  }
  for (const focusDraft of recovered?.focusDrafts ?? []) {
    const key = focusKey(focusDraft);
    if (!state.pendingFocusWrites.has(key)) state.pendingFocusWrites.set(key, focusDraft);
  }
  state.waitingTexts = recovered?.waitingTexts ?? [];
  state.hydration = "hydrated";
}

/** Reads the compose draft and the edit, once in a session's life. Says whether they have been read. */
export async function hydrate(
  state: SessionState,
  storage: DraftStorage,
  leftOver: JournalRecord | null,
): Promise<boolean> {
  if (state.hydration === "hydrated") return true;
  const { conversationId } = state;
  try {
    const [draft, editSession] = await Promise.all([
      storage.drafts.getDraft(conversationId),
      storage.editSessions.getEditSession(conversationId),
    ]);
    const rows = { draft, editSession };
    const recovered = leftOver ? await storage.recover?.(conversationId, leftOver, rows) : undefined;
    const restoredEdit = recovered?.edit === undefined ? editSession : recovered.edit;
    const edited = restoredEdit && (await storage.messages?.getMessage(restoredEdit.messageId));
    if (!state.edit) state.stored = edited ? messageContent(edited) : NO_CONTENT;
    adopt(state, rows, recovered);
    return true;
  } catch (error) {
    state.hydration = "failed";
    storage.onError?.("hydrate", conversationId, error);
    return false;
  }
}

/** The open focus, when it is the given one and its stored draft hasn't been read. */
function unreadFocus({ focus }: SessionState, target: ComposeLink) {
  return focus && isSameLink(focus, target) && focus.hydration !== "hydrated" ? focus : null;
}

/** Whether a write of the focus draft would go over a stored one that nobody has seen. */
export function isUnread(state: SessionState, target: ComposeLink): boolean {
  const pending = state.pendingFocusWrites.get(focusKey(target));
  return pending?.unread === true || unreadFocus(state, target) !== null;
}

/** Has memory and the journal hold a focus draft, open or closed, that a send is about to move. */
export async function takeUpFocusDraft(
  state: SessionState,
  storage: DraftStorage,
  target: ComposeLink,
): Promise<void> {
  const { focus, pendingFocusWrites } = state;
  if (!storage.focusDrafts) return;
  const unread: FocusContent = { ...focusContent(target, NO_CONTENT), unread: true };
  if (focus && isSameLink(focus, target)) setFocusContent(state, target, focus);
  else pendingFocusWrites.set(focusKey(target), knownDraft(state, target) ?? unread);
  await hydrateFocus(state, storage, target);
}

/** Reads a focus's stored draft and adds to it what was typed meanwhile, also when the focus has closed since. */
export async function hydrateFocus(
  state: SessionState,
  storage: DraftStorage,
  target: ComposeLink,
): Promise<void> {
  if (!storage.focusDrafts || !isUnread(state, target)) return;
  try {
    const row = await storage.focusDrafts.getFocusDraft(state.conversationId, target.messageId, target.kind);
    noteRowTime(state, row);
    const focus = unreadFocus(state, target);
    const pending = state.pendingFocusWrites.get(focusKey(target));
    const stored = row ? storedContent(row) : NO_CONTENT;
    // A pending write that isn't unread came from the journal, and is newer than the row.
    const content =
      pending && !pending.unread ? pending : joinTyped(state.outgoing, stored, pending ?? NO_CONTENT);
    if (focus) state.focus = { ...focus, ...contentOf(content), hydration: "hydrated" };
    if (pending?.unread) {
      state.pendingFocusWrites.delete(focusKey(target));
      setFocusContent(state, target, content);
    }
    // Carried text that went on to another step will leave the draft that waited there in its place.
    if (state.carry && isSameLink(state.carry, target)) {
      const { text: prefix } = joinContent(stored, { text: state.carry.prefix, marks: [] });
      state.carry = { ...state.carry, prefix, offScreen: contentOf(content) };
    }
  } catch (error) {
    const focus = unreadFocus(state, target);
    if (focus) state.focus = { ...focus, hydration: "failed" };
    storage.onError?.("hydrate", state.conversationId, error);
  }
}
