import { type Dispatch, useEffectEvent, useLayoutEffect } from "react";
import { useChangeCauses } from "@/diagnostics/useChangeCauses";
import type { ComposerSession } from "@/drafts/types";
import { useComposerContext } from "@/drafts/useComposerContext";
import { type ConversationPresentation, sessionFocusTarget } from "./presentation";
import type { PresentationAction } from "./presentationReducer";
import { moveSessionFocus } from "./sessionFocus";

interface SessionSync {
  session: ComposerSession | null;
  presentation: ConversationPresentation;
  dispatch: Dispatch<PresentationAction>;
  /** Two screens of one conversation can stand in the stack. They share its session, and the top one leads. */
  active: boolean;
  canModify: boolean;
}

/**
 * The presentation leads the session's focus; the session leads the edit and the step of a continued thought.
 * All before the paint, so that no frame shows one draft under the other's heading.
 */
export function useSessionSync({ session, presentation, dispatch, active, canModify }: SessionSync): void {
  const composerCtx = useComposerContext(session);
  const { mode, editingMessageId, focusKind, continueFocusMessageId } = composerCtx;
  useChangeCauses({ composerCtx });

  const target = sessionFocusTarget(presentation);
  const [kind, messageId] = [target?.kind, target?.messageId];
  useLayoutEffect(() => {
    if (session && active) return moveSessionFocus(session, kind && messageId ? { kind, messageId } : null);
  }, [session, active, kind, messageId]);

  const closeOwnFocus = useEffectEvent((left: ComposerSession | null) => {
    const open = left?.getSnapshot();
    if (messageId === (open?.focusOriginMessageId ?? open?.continueFocusMessageId)) left?.exitFocus();
  });
  useLayoutEffect(() => () => closeOwnFocus(session), [session]);

  const advance = useEffectEvent((currentId: string) => {
    if (active && target?.kind === "continue" && target.messageId !== currentId)
      dispatch({ type: "step-sent", fromId: target.messageId, currentId });
  });
  useLayoutEffect(() => {
    if (focusKind === "continue" && continueFocusMessageId) advance(continueFocusMessageId);
  }, [focusKind, continueFocusMessageId]);

  // An archived conversation has no composer to show its stored edit in; the edit waits for the unarchiving.
  const editedId = canModify && mode === "edit" ? editingMessageId : null;
  useLayoutEffect(() => {
    dispatch(editedId ? { type: "edit-started", messageId: editedId } : { type: "edit-ended" });
  }, [editedId, dispatch]);
}
