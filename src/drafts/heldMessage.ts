import { contentOf, type HeldMessage, isSameLink, joinContent, NO_COMPOSE, NO_CONTENT } from "./content";
import { moveFocus } from "./focusCarry";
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

/** To call when it was sent. An open continue focus moves on to it, with what was typed there meanwhile. */
export function clearHeld(state: SessionState, held: HeldMessage, sentId: string): void {
  const { focus } = state;
  state.held = null;
  state.savedCompose = null;
  if (focus?.kind === "continue" && isSameLink(focus, held.link)) moveFocus(state, sentId, "hydrated");
}
