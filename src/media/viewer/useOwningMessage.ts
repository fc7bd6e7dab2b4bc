import { useEffect, useLayoutEffect, useState } from "react";
import type { DomainEvent } from "@/domain";
import { createGeneration } from "@/lib/generation";
import type { MessageAction } from "@/message/actions";
import { systemTimers } from "@/platform/timers";
import { useOptionalDatabase } from "@/shell/DatabaseProvider";
import type { LoadViewerMessage, MediaViewerHost } from "./host";

/** An action that leaves the viewer open gives no sign of its end; by then it has been stored. */
const RELOAD_DELAY_MS = 150;

const NO_ACTIONS: readonly MessageAction[] = [];

/** The last answer, with what it was asked for. A failure answers null; a late answer is dropped. */
function useAnswer<Value>(
  load: ((messageId: string) => Promise<Value>) | undefined,
  messageId: string | undefined,
  round: number,
) {
  const [answer, setAnswer] = useState<{ messageId: string; round: number; value: Value | null }>();
  useEffect(() => {
    if (!load || messageId === undefined) return;
    const asking = createGeneration();
    const isCurrent = asking.next();
    void load(messageId)
      .catch(() => null)
      .then((value) => isCurrent() && setAnswer({ messageId, round, value }));
    return asking.cancel;
  }, [load, messageId, round]);
  return answer;
}

/** The message of the asset on screen, and never that of the page before. */
export function useViewerMessage(messageId: string | undefined, loadMessage: LoadViewerMessage) {
  const [round, setRound] = useState(0);
  const answer = useAnswer(loadMessage, messageId, round);
  const events = useOptionalDatabase()?.events;
  useLayoutEffect(() => {
    // Of any message: the one in sight may be a combined one, with an id of its own.
    const readAgain = ({ type }: DomainEvent) => type === "message.updated" && setRound((count) => count + 1);
    return events?.subscribe(readAgain);
  }, [events]);
  const message = answer?.messageId === messageId ? (answer?.value ?? null) : null;
  return {
    message,
    /** Null also while a changed message is loaded again: an edit must not begin from its old text. */
    editable: answer?.round === round ? message : null,
  };
}

/** While `pending`, `items` are still those of the message before: they may be drawn, but not offered. */
export function useViewerActions(host: MediaViewerHost | null, messageId: string | undefined) {
  const [round, setRound] = useState(0);
  const answer = useAnswer(host?.actionsFor, messageId, round);
  return {
    items: answer?.value ?? NO_ACTIONS,
    pending: messageId === undefined || answer?.messageId !== messageId,
    reload: () => void systemTimers.after(RELOAD_DELAY_MS, () => setRound((count) => count + 1)),
  };
}
