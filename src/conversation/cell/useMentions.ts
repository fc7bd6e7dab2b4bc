import { useEffect, useState } from "react";
import { createGeneration } from "@/lib/generation";
import { plainEqual } from "@/lib/plainEqual";
import {
  loadMentions,
  type MentionSource,
  mayHoldMentions,
  mentionsKey,
  onMentionsRefresh,
  peekMentions,
} from "@/message/mentions";
import type { MentionView } from "@/repositories/client";
import { useOptionalDatabase } from "@/shell/DatabaseProvider";

const NONE: readonly MentionView[] = [];

/** A message's mentions: the cached ones at once, then the stored ones, and again at `refreshMentions`. */
export function useMentions(messageId: string, text: string): readonly MentionView[] {
  const db: MentionSource | null = useOptionalDatabase();
  const source = mayHoldMentions(text) ? db : null;
  const key = mentionsKey(messageId, text.length);
  const [held, setHeld] = useState(() => ({
    key,
    views: (source && peekMentions(messageId, text.length)) || NONE,
  }));

  useEffect(() => {
    if (!source) return;
    const reads = createGeneration();
    const read = async () => {
      const isCurrent = reads.next();
      const views = await loadMentions(source, messageId, text.length);
      if (!views || !isCurrent()) return;
      const loaded = { key: mentionsKey(messageId, text.length), views };
      setHeld((before) => (plainEqual(before, loaded) ? before : loaded));
    };
    void read();
    const stopListening = onMentionsRefresh((id) => {
      if (id === messageId) void read();
    });
    return () => {
      stopListening();
      reads.cancel();
    };
  }, [source, messageId, text]);

  return source && held.key === key ? held.views : NONE;
}
