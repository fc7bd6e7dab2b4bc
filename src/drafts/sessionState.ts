import {
  type ComposeDraft,
  type ComposeLink,
  type Content,
  type EditState,
  type FocusContent,
  focusContent,
  focusKey,
  type HeldMessage,
  isSameContent,
  isSameLink,
  joinContent,
  NO_COMPOSE,
  NO_CONTENT,
  toDurableDraftText,
} from "./content";
import type { ComposerSnapshot, FocusKind, Hydration, SideText, WaitingText } from "./types";

export interface FocusState extends FocusContent {
  readonly hydration: Hydration;
}

/** Compose text that was moved into a focus. Unless it is sent there, it returns when the focus closes. */
export interface FocusCarry extends ComposeLink {
  /** The focus draft's own text, before the carried text was appended. */
  readonly prefix: string;
  readonly link: ComposeLink | null;
  /** The content of the carry's focus while that isn't the open one. */
  readonly offScreen?: Content;
}

/** A message on its way to the database, with its text as it was typed. */
export type OutgoingMessage = { id: string; text: string } & (
  | { from: "compose"; link: ComposeLink | null }
  | { from: "focus"; link: ComposeLink }
);

/** An edit on its way, with its text as it was typed and the content that the message will have. */
export type Outgoing = OutgoingMessage | { from: "edit"; text: string; saved: Content };

export interface SessionState {
  readonly conversationId: string;
  compose: ComposeDraft;
  held: HeldMessage | null;
  edit: EditState | null;
  /** The text that the edit began with; null for one that was restored. */
  uneditedText: string | null;
  /** What the edit's message holds, also for an edit that was restored. */
  stored: Content;
  editTargetGone: boolean;
  focus: FocusState | null;
  carry: FocusCarry | null;
  /** Focus drafts that aren't written yet, by `focusKey`. */
  readonly pendingFocusWrites: Map<string, FocusContent>;
  sideText: SideText | null;
  /** The newest first. */
  waitingTexts: readonly WaitingText[];
  /** A message may have gone since the focus drafts without a message were last read. */
  mayHaveOrphans: boolean;
  outgoing: Outgoing | null;
  hydration: Hydration;
  restored: boolean;
  persistFailed: boolean;
  /** The rows as last read or written: null when there is none, undefined when that isn't known. */
  savedCompose: ComposeDraft | null | undefined;
  savedEdit: EditState | null | undefined;
  /** The time of the newest row that was read or written. */
  newestRowAt: number;
  /** The text of the write that hasn't answered yet. */
  writing: string | null;
}

export function createSessionState(conversationId: string): SessionState {
  return {
    conversationId,
    compose: NO_COMPOSE,
    held: null,
    edit: null,
    uneditedText: null,
    stored: NO_CONTENT,
    editTargetGone: false,
    focus: null,
    carry: null,
    pendingFocusWrites: new Map(),
    sideText: null,
    waitingTexts: [],
    mayHaveOrphans: true,
    outgoing: null,
    hydration: "pending",
    restored: false,
    persistFailed: false,
    savedCompose: undefined,
    savedEdit: undefined,
    newestRowAt: 0,
    writing: null,
  };
}

export const shownContent = (state: SessionState): Content => state.edit ?? state.focus ?? state.compose;

/** Changes a focus draft, also on screen when it is the open one, and leaves it to be written. */
export function setFocusContent(state: SessionState, target: ComposeLink, content: Content): void {
  const draft = focusContent(target, content);
  const key = focusKey(target);
  const open = isSameLink(state.focus, target) ? state.focus : null;
  const isUnread = open ? open.hydration !== "hydrated" : state.pendingFocusWrites.get(key)?.unread;
  state.pendingFocusWrites.set(key, isUnread ? { ...draft, unread: true } : draft);
  if (open) state.focus = { ...open, ...draft };
}

export function setShownContent(state: SessionState, content: Content): void {
  if (state.edit) state.edit = { ...state.edit, ...content };
  else if (state.focus) setFocusContent(state, state.focus, content);
  else state.compose = { ...state.compose, ...content };
}

export function noteRowTime(state: SessionState, row: { updatedAt: number } | null): void {
  if (row) state.newestRowAt = Math.max(state.newestRowAt, row.updatedAt);
}

/**
 * The compose draft with a held message in front of it. It is stored like this, so that after a crash the next page
 * shows in the field whatever wasn't sent.
 */
export function unsentCompose({ held, compose }: SessionState): ComposeDraft {
  return held ? { ...joinContent(held, compose), link: held.link ?? compose.link } : compose;
}

/** What the compose draft's row should hold. A link without text isn't kept. */
export function durableCompose(state: SessionState): ComposeDraft | null {
  const compose = unsentCompose(state);
  return toDurableDraftText(compose.text) === null ? null : compose;
}

export function isComposeDirty(state: SessionState): boolean {
  const durable = durableCompose(state);
  const saved = state.savedCompose;
  if (!durable || !saved) return durable !== saved;
  return !isSameContent(durable, saved) || !isSameLink(durable.link, saved.link);
}

export function isEditDirty({ edit, savedEdit }: SessionState): boolean {
  if (!edit || !savedEdit) return edit !== savedEdit;
  return edit.messageId !== savedEdit.messageId || !isSameContent(edit, savedEdit);
}

export function isDirty(state: SessionState): boolean {
  if (state.pendingFocusWrites.size > 0) return true;
  if (state.hydration !== "hydrated") return unsentCompose(state).text !== "" || state.edit !== null;
  return isComposeDirty(state) || isEditDirty(state);
}

const messageOf = (link: ComposeLink | null, kind: FocusKind) =>
  link?.kind === kind ? link.messageId : null;

/** The published snapshot itself when no field differs from it. */
export function toSnapshot(state: SessionState, published?: ComposerSnapshot): ComposerSnapshot {
  const { edit, focus } = state;
  const link = focus ?? state.compose.link;
  const { text, marks } = shownContent(state);
  const next: ComposerSnapshot = {
    conversationId: state.conversationId,
    text,
    marks,
    mode: edit ? "edit" : (link?.kind ?? "compose"),
    editingMessageId: edit?.messageId ?? null,
    storedText: edit ? state.stored.text : "",
    heldText: state.held?.text ?? null,
    replyToMessageId: messageOf(link, "reply"),
    continueFromMessageId: messageOf(link, "continue"),
    focusOriginMessageId: messageOf(focus, "reply"),
    focusKind: focus?.kind ?? null,
    continueFocusMessageId: messageOf(focus, "continue"),
    focusHydration: focus?.hydration ?? null,
    hydration: state.hydration,
    persistence: state.persistFailed ? "failed" : isDirty(state) ? "pending" : "saved",
    sending: state.outgoing !== null,
    restored: state.restored,
    editTargetGone: state.editTargetGone,
  };
  const fields = Object.keys(next) as (keyof ComposerSnapshot)[];
  return published && fields.every((field) => published[field] === next[field]) ? published : next;
}
