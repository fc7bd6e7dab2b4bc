import { useEffect } from "react";
import type { ComposerSession, WaitingText } from "@/drafts/types";
import { together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { onAnyInput } from "@/platform/input/whoLeads";
import type { ConversationPresentation } from "./presentation";

interface WaitingTextInputs<Kind extends WaitingText["kind"]> {
  session: ComposerSession;
  kind: Kind;
  canModify: boolean;
  presentation: ConversationPresentation;
  /** Reads all that the field needs, its code too, and answers how it opens. Without an answer the text stays. */
  prepare(text: Extract<WaitingText, { kind: Kind }>): Promise<(() => void) | null>;
}

/**
 * Opens the field of a text that an earlier page was writing. Whoever has begun something else by then goes on
 * undisturbed, and the text waits for the next visit. Returns a function that does the same for a text that has come to
 * wait since.
 */
export function useWaitingText<Kind extends WaitingText["kind"]>(inputs: WaitingTextInputs<Kind>) {
  const { canModify } = inputs;
  const canOpen = useLatestCallback((text: WaitingText) => {
    const other = inputs.session.sideText();
    return inputs.presentation.kind === "timeline" && (!other || other === text);
  });
  const resume = useLatestCallback(async (isFree: () => boolean) => {
    const { session, kind, prepare } = inputs;
    await session.ready();
    const text = session.waitingText(kind);
    const open = text && (await prepare(text));
    if (open && isFree() && canOpen(text)) {
      session.keepSideText(text);
      open();
    }
  });
  useEffect(() => {
    if (!canModify) return;
    let free = true;
    const leave = () => {
      free = false;
    };
    // Where its message or its code can't be read, the text waits too.
    resume(() => free).catch(() => {});
    return together(onAnyInput(leave), leave);
  }, [canModify, resume]);
  return resume;
}
