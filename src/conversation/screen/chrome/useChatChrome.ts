import { useLiveQuery } from "@/shell/useLiveQuery";
import {
  type ChatChrome,
  type ChromeSource,
  concernsChrome,
  loadChatChrome,
  peekChatChrome,
} from "./chatChrome";

/** The cached chrome at once, then the loaded one; never that of the conversation asked for before. */
export function useChatChrome(
  database: ChromeSource | null,
  conversationId: string,
  enabled = true,
): ChatChrome | null {
  const { value } = useLiveQuery({
    key: conversationId,
    peek: () => peekChatChrome(conversationId),
    read: () => loadChatChrome(database, conversationId),
    rereadOn: (event) => concernsChrome(conversationId, event),
    events: database?.events,
    active: enabled,
  });
  return value ?? null;
}
