import { contentOf, type HeldMessage, isSameLink, joinContent, NO_COMPOSE, NO_CONTENT } from "./content";
import { followSent } from "./focusCarry";
import { type SessionState, setFocusContent } from "./sessionState";

/** Empties the shown draft into `held`. */
export function holdShown(state: SessionState): void {
  const { focus, compose } = state;
  if (focus) {
    const link = { kind: focus.kind, messageId: focus.messageId };
    state.held = { ...contentOf(focus), link };
    if (isSameLink(state.carry, link)) state.carry = null;
    setFocusContent(state, link, NO_CONTENT);
  } else {
    state.held = compose;
    state.compose = NO_COMPOSE;
  }
}

/** The message goes back to where it was written, or, when that has closed, to the compose draft with its link. */
export function returnHeld(state: SessionState): void {
  const { held, focus, compose } = state;
  if (!held) return;
  state.held = null;
  if (focus && isSameLink(focus, held.link)) setFocusContent(state, focus, joinContent(held, focus));
  else state.compose = { ...joinContent(held, compose), link: held.link ?? compose.link };
}

/** To call when it was sent. */
export function clearHeld(state: SessionState, held: HeldMessage, sentId: string): void {
  state.held = null;
  state.savedCompose = null;
  followSent(state, held.link, sentId);
}
