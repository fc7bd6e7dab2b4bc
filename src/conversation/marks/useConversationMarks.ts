import type { MessageMarkState } from "@/message/actions";
import { showAlert } from "@/platform/alert";
import type { ConversationMarks, MarkedMessage, MessageMarkKind } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { currentAppLanguage } from "@/strings/language";
import { concernsMarks, loadConversationMarks, peekConversationMarks } from "./conversationMarks";

const NO_MARKS: ConversationMarks = { favorites: [], pins: [] };

export interface LiveMarks extends ConversationMarks {
  /** False until the lists are known; they are empty meanwhile. */
  loaded: boolean;
  /** Returns at once; the lists change when the mark is stored, and a failure shows an alert. */
  toggle(messageId: string, kind: MessageMarkKind, on: boolean): void;
}

/** A conversation's favourites and pins, followed live. A failed read keeps those shown. */
export function useConversationMarks(conversationId: string): LiveMarks {
  const db = useDatabase();
  const { value, reload } = useLiveQuery({
    key: conversationId,
    peek: () => peekConversationMarks(conversationId),
    read: () => loadConversationMarks(db.events, db.marks, conversationId),
    rereadOn: (event) => concernsMarks(conversationId, event),
  });

  function toggle(messageId: string, kind: MessageMarkKind, on: boolean): void {
    // One that is stored already brings no event, and is pressed where the lists couldn't be read since.
    db.marks
      .setMessageMark(messageId, kind, on)
      .then(reload, () => showAlert(currentAppLanguage().strings.markFailed));
  }

  return { ...(value ?? NO_MARKS), loaded: value !== undefined, toggle };
}

export function markStateOf({ favorites, pins }: ConversationMarks, messageId: string): MessageMarkState {
  const holds = (list: readonly MarkedMessage[]) => list.some((entry) => entry.messageId === messageId);
  return { favorite: holds(favorites), pin: holds(pins) };
}
