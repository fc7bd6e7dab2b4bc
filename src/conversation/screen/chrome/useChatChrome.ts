import { useEffect, useState } from "react";
import { type ChatChrome, type ChromeSource, loadChatChrome, peekChatChrome } from "./chatChrome";

const cached = (conversationId: string) => ({
  conversationId,
  chrome: peekChatChrome(conversationId) ?? null,
});

/** The cached chrome at once, then the loaded one; never that of the conversation asked for before. */
export function useChatChrome(
  database: ChromeSource | null,
  conversationId: string,
  enabled = true,
): ChatChrome | null {
  const [held, setHeld] = useState(() => cached(conversationId));
  if (held.conversationId !== conversationId) setHeld(cached(conversationId));

  useEffect(() => {
    if (!enabled) return;
    let current = true;
    loadChatChrome(database, conversationId).then(
      (chrome) => {
        if (current && chrome) setHeld({ conversationId, chrome });
      },
      () => {},
    );
    return () => {
      current = false;
    };
  }, [database, conversationId, enabled]);

  return held.conversationId === conversationId ? held.chrome : null;
}
