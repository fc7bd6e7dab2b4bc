import { useEffect, useEffectEvent, useState } from "react";
import { systemTimers } from "@/platform/timers";
import { readFirstChatId, writeFirstChatId } from "@/shell/firstLaunch/preferences";

const KEYBOARD_DELAY_MS = 250;

/** Whether this is a new user's first conversation, still without a message. It asks for the keyboard by itself. */
export function useFirstChat(conversationId: string, hasComposer: boolean, requestKeyboard: () => void) {
  const [firstChat, setFirstChat] = useState(() => readFirstChatId() === conversationId);

  const invite = useEffectEvent(requestKeyboard);
  useEffect(() => {
    if (firstChat && hasComposer) return systemTimers.after(KEYBOARD_DELAY_MS, () => invite());
  }, [firstChat, hasComposer]);

  function endFirstChat() {
    if (readFirstChatId() === conversationId) writeFirstChatId(null);
    setFirstChat(false);
  }

  return { firstChat, endFirstChat };
}
