import { useEffect, useState } from "react";
import { createGeneration } from "@/lib/generation";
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
    const load = createGeneration();
    const isCurrent = load.next();
    loadChatChrome(database, conversationId).then(
      (chrome) => {
        if (isCurrent() && chrome) setHeld({ conversationId, chrome });
      },
      () => {},
    );
    return load.cancel;
  }, [database, conversationId, enabled]);

  return held.conversationId === conversationId ? held.chrome : null;
}
