/*
 * Holds what the screen shows in one reducer and hands out commands that change it. The session
 * sync works on the same state and dispatch, so the composer's session and the commands meet in
 * the reducer. The Back key runs the same goBack that the commands offer.
 */
import { type Dispatch, useReducer } from "react";
import { useBackHandler } from "@/design/useBackHandler";
import { leaveEdit } from "@/drafts/leaveEdit";
import type { ComposerSession } from "@/drafts/types";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { leaveAfterKeyboard } from "./leaveAfterKeyboard";
import {
  type ConversationPresentation,
  consumesBack,
  type FocusIntent,
  isFocusPresentation,
  TIMELINE,
} from "./presentation";
import { type PresentationAction, presentationReducer } from "./presentationReducer";
import { useSessionSync } from "./useSessionSync";

interface PresentationInputs {
  session: ComposerSession | null;
  active: boolean;
  canModify: boolean;
  /** Asks the composer to take the keyboard. */
  requestKeyboard(): void;
}

/** Each keeps its identity for the screen's life. */
export interface PresentationCommands {
  dispatch: Dispatch<PresentationAction>;
  openReplies(originId: string, intent?: FocusIntent): void;
  openThought(currentId: string, intent?: FocusIntent): void;
  goBack(): void;
  closeFocus(): void;
  setExpanded(expanded: boolean): void;
}

/** What the screen shows, kept in step with the composer's session, and the Back key. */
export function usePresentation({
  session,
  active,
  canModify,
  requestKeyboard,
}: PresentationInputs): [ConversationPresentation, PresentationCommands] {
  const [presentation, dispatch] = useReducer(presentationReducer, TIMELINE);
  useSessionSync({ session, presentation, dispatch, active, canModify });

  // With the default "browse" the focus opens without the keyboard; "action" asks for it right
  // after the dispatch.
  const openReplies = useLatestCallback((originId: string, intent: FocusIntent = "browse") => {
    dispatch({ type: "open-reply-focus", originId, intent });
    if (intent === "action") requestKeyboard();
  });
  const openThought = useLatestCallback((currentId: string, intent: FocusIntent = "browse") => {
    dispatch({ type: "open-continue-focus", currentId, intent });
    if (intent === "action") requestKeyboard();
  });
  const goBack = useLatestCallback(() => {
    const back = () => dispatch({ type: "back" });
    // An edit is left through its session, with no dispatch here. Without a session it falls
    // through to the tests below, which end in the "back" action.
    if (presentation.kind === "edit-focus" && session) leaveEdit(session);
    else if (isFocusPresentation(presentation)) leaveAfterKeyboard(back);
    else back();
  });
  // Sends "close-focus" whatever is shown, with no branch for an edit as goBack has.
  const closeFocus = () => leaveAfterKeyboard(() => dispatch({ type: "close-focus" }));
  const setExpanded = (expanded: boolean) => dispatch({ type: expanded ? "expand" : "collapse" });

  // A selection takes Back itself, and the presentation follows its end.
  const takesBack = consumesBack(presentation) && presentation.kind !== "merge-selection";
  // Tied to active, so a screen with another one on top leaves Back to that one.
  useBackHandler(active && takesBack, goBack, "screen");

  return [presentation, { dispatch, openReplies, openThought, goBack, closeFocus, setExpanded }];
}
