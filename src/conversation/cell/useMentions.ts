import { useEffect } from "react";
import {
  loadMentions,
  type MentionSource,
  mayHoldMentions,
  onMentionsRefresh,
  peekMentions,
} from "@/message/mentions";
import type { MentionView } from "@/repositories/client";
import { useOptionalDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";

const NONE: readonly MentionView[] = [];

/** A message's mentions: the cached ones at once, then the stored ones, and again at `refreshMentions`. */
export function useMentions(messageId: string, text: string): readonly MentionView[] {
  const db: MentionSource | null = useOptionalDatabase();
  const source = mayHoldMentions(text) ? db : null;
  const { value, reload } = useLiveQuery<readonly MentionView[]>({
    key: source && `${messageId}:${text}`,
    // None at first, so that an answer without mentions draws nothing again.
    peek: () => peekMentions(messageId, text.length) ?? NONE,
    async read() {
      const views = source && (await loadMentions(source, messageId, text.length));
      // A rejection leaves the mentions that are shown.
      return views ?? Promise.reject(new Error("the mentions are unreadable"));
    },
  });

  useEffect(() => {
    if (source) return onMentionsRefresh((id) => id === messageId && void reload());
  }, [source, messageId, reload]);

  return value ?? NONE;
}
