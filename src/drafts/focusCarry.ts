import { normalizeMarks, sliceMarks } from "@/domain";
import {
  appendContent,
  type ComposeLink,
  type Content,
  contentOf,
  type FocusContent,
  focusContent,
  focusKey,
  isBlank,
  isSameLink,
  joinContent,
  NO_COMPOSE,
  NO_CONTENT,
} from "./content";
import { type SessionState, setFocusContent } from "./sessionState";
import type { Hydration } from "./types";

/** The content of the focus that holds the carried text, on screen or off. */
export function carriedContent({ carry, focus }: SessionState): Content | undefined {
  return carry && focus && isSameLink(focus, carry) ? contentOf(focus) : carry?.offScreen;
}

function leaveFocus(state: SessionState): void {
  if (state.carry) state.carry = { ...state.carry, offScreen: carriedContent(state) };
  state.focus = null;
}

/** What memory holds of a closed focus draft. A carry's must be known before its row is read, which may be an older one. */
export function knownDraft(
  { carry, pendingFocusWrites }: SessionState,
  target: ComposeLink,
): FocusContent | undefined {
  const carried = isSameLink(carry, target) ? carry?.offScreen : undefined;
  return pendingFocusWrites.get(focusKey(target)) ?? (carried && focusContent(target, carried));
}

/** Replaces the open focus. The new one waits for its stored draft unless memory holds a newer one. */
export function openFocus(state: SessionState, target: ComposeLink): void {
  leaveFocus(state);
  const known = knownDraft(state, target);
  const isRead = known !== undefined && !known.unread;
  state.focus = { ...focusContent(target, known ?? NO_CONTENT), hydration: isRead ? "hydrated" : "pending" };
}

/** What was typed in a focus, open or closed, belongs to another message from now on. */
export function moveFocus(
  state: SessionState,
  from: ComposeLink,
  messageId: string,
  hydration: Hydration,
): void {
  const { carry, held, pendingFocusWrites } = state;
  const open = isSameLink(state.focus, from) ? state.focus : null;
  const typed = open ?? pendingFocusWrites.get(focusKey(from));
  if (!typed) return;
  const next = { kind: from.kind, messageId };
  const waiting = knownDraft(state, next);
  if (held && isSameLink(held.link, from)) state.held = { ...held, link: next };
  if (carry && isSameLink(carry, from)) state.carry = { ...carry, ...next };
  const content = waiting ? joinContent(waiting, typed) : contentOf(typed);
  setFocusContent(state, from, NO_CONTENT);
  const isRead = waiting !== undefined && !waiting.unread;
  if (open) state.focus = { ...focusContent(next, content), hydration: isRead ? "hydrated" : hydration };
  if (content.text) setFocusContent(state, next, content);
}

/** A thought goes on from the message that was just sent, and with it what was typed there meanwhile. */
export function followSent(state: SessionState, link: ComposeLink | null, sentId: string): void {
  if (link?.kind === "continue") moveFocus(state, link, sentId, "hydrated");
}

/** Moves the compose text to the end of the open focus, once both have been read. Says whether it did. */
export function carryComposeIntoFocus(state: SessionState): boolean {
  const { focus, compose } = state;
  if (focus?.hydration !== "hydrated" || state.hydration !== "hydrated") return false;
  // A send from the focus drops its carry, so nothing may join a text that has already left.
  if (state.carry || state.outgoing?.from === "focus" || isBlank(compose.text)) return false;
  state.carry = { kind: focus.kind, messageId: focus.messageId, prefix: focus.text, link: compose.link };
  setFocusContent(state, focus, appendContent(focus, compose));
  state.compose = NO_COMPOSE;
  return true;
}

function sliceContent({ text, marks }: Content, start: number, end: number): Content {
  const slice = text.slice(start, end);
  return { text: slice, marks: normalizeMarks(sliceMarks(marks, { start, end }), slice) };
}

/**
 * Gives carried text back to the compose draft. The focus draft keeps its own earlier text; when that was
 * changed, everything goes back.
 */
export function returnCarry(state: SessionState): void {
  const { carry, compose } = state;
  if (!carry) return;
  const source = carriedContent(state);
  state.carry = null;
  const { prefix } = carry;
  if (!source || source.text === prefix) return;
  const cut = prefix && source.text.startsWith(`${prefix}\n`) ? prefix.length + 1 : 0;
  setFocusContent(state, carry, cut ? sliceContent(source, 0, prefix.length) : NO_CONTENT);
  const rest = sliceContent(source, cut, source.text.length);
  if (!isBlank(rest.text))
    state.compose = { ...appendContent(compose, rest), link: compose.link ?? carry.link };
}

/** Carried text that is being sent stays where it is: it returns only if that send fails. */
export function closeFocus(state: SessionState): void {
  leaveFocus(state);
  const { outgoing, carry } = state;
  if (outgoing?.from !== "focus" || !isSameLink(outgoing.link, carry)) returnCarry(state);
}
