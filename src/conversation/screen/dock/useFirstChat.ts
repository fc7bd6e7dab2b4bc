import { useEffect, useEffectEvent, useState } from "react";
import { useBackHandler } from "@/design/useBackHandler";
import { useStore } from "@/lib/useStore";
import { systemTimers } from "@/platform/timers";
import { useDatabase } from "@/shell/DatabaseProvider";
import { isFirstChatNew, readFirstChatId, writeFirstChatId } from "@/shell/firstLaunch/preferences";
import { useIsFocused, useRouter } from "@/shell/navigation/navigation";
import { useLiveQuery } from "@/shell/useLiveQuery";
import { leaveConversation } from "../../shared/conversationHref";
import type { ConversationRecord } from "../useConversationRecord";

const KEYBOARD_DELAY_MS = 250;

/**
 * Whether this is a new user's first conversation, still without a message. It asks for the keyboard by
 * itself. Until a restart it has no header, so it also ends where no message can be written any more.
 */
export function useFirstChat(
  conversationId: string,
  { archived, missing }: ConversationRecord,
  hasComposer: boolean,
  requestKeyboard: () => void,
) {
  const db = useDatabase();
  const [firstChat, setFirstChat] = useState(() => readFirstChatId() === conversationId);

  const [isNew] = useState(isFirstChatNew);

  const openKeyboard = useEffectEvent(requestKeyboard);
  useEffect(() => {
    if (firstChat && hasComposer) return systemTimers.after(KEYBOARD_DELAY_MS, () => openKeyboard());
  }, [firstChat, hasComposer]);

  function endFirstChat() {
    if (readFirstChatId() === conversationId) writeFirstChatId(null);
    setFirstChat(false);
  }

  // After the intro no screen lies beneath, and Back would leave the app. It leads home, also without a message,
  // for whoever comes to restore a copy.
  const router = useRouter();
  const focused = useIsFocused();
  const isLowest = useStore(router.state, ({ entries }) => entries[0]?.params.id === conversationId);
  const goHome = () => {
    endFirstChat();
    leaveConversation(router);
  };
  useBackHandler(isLowest && focused, goHome, "screen");

  // A message may also be moved or shared into it.
  const { value: hasMessage } = useLiveQuery({
    key: firstChat ? conversationId : null,
    read: async () => (await db.messages.getLatestMessages(conversationId, 1)).length > 0,
    rereadOn: ({ type }) => type.startsWith("message."),
  });
  const over = firstChat && (hasMessage === true || archived === true || missing);
  const end = useEffectEvent(endFirstChat);
  useEffect(() => {
    if (over) end();
  }, [over]);

  return { firstChat, headerless: firstChat && isNew, endFirstChat };
}
