import {
  changesMentions,
  loadMentions,
  type MentionSource,
  mayHoldMentions,
  peekMentions,
} from "@/message/mentions";
import type { MentionView } from "@/repositories/client";
import { useOptionalDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";

const NONE: readonly MentionView[] = [];

/** A message's mentions: the cached ones at once, then the stored ones, also after each change to them. */
export function useMentions(messageId: string, text: string): readonly MentionView[] {
  const db: MentionSource | null = useOptionalDatabase();
  const source = mayHoldMentions(text) ? db : null;
  const { value } = useLiveQuery<readonly MentionView[]>({
    key: source && `${messageId}:${text}`,
    // None at first, so that an answer without mentions draws nothing again.
    peek: () => peekMentions(messageId, text.length) ?? NONE,
    read: async () => (source ? loadMentions(source, messageId, text.length) : NONE),
    rereadOn: changesMentions,
  });
  return value ?? NONE;
}
