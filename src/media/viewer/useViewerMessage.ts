import type { MessageAction } from "@/message/actions";
import { useLiveQuery } from "@/shell/useLiveQuery";
import type { LoadViewerMessage, MediaViewerHost } from "./host";

const NO_ACTIONS: readonly MessageAction[] = [];

/** Whatever has changed: the message in sight may be a combined one, which comes and goes. */
const rereadOn = () => true;

/** The message of the asset on screen, and never that of the page before. Null while there is none. */
export function useViewerMessage(messageId: string | undefined, loadMessage: LoadViewerMessage) {
  const { value } = useLiveQuery({
    key: messageId ?? null,
    read: () => loadMessage(messageId ?? ""),
    rereadOn,
  });
  return value ?? null;
}

/** While `pending`, `items` are still those of the message before: they may be drawn, but not offered. */
export function useViewerActions(host: MediaViewerHost | null, messageId: string | undefined) {
  const { value } = useLiveQuery({
    key: (host?.actionsFor && messageId) ?? null,
    async read() {
      const items = await host?.actionsFor?.(messageId ?? "").catch(() => NO_ACTIONS);
      return { messageId, items: items ?? NO_ACTIONS };
    },
    rereadOn,
    keepPrevious: true,
  });
  return {
    items: value?.items ?? NO_ACTIONS,
    pending: messageId === undefined || value?.messageId !== messageId,
  };
}
