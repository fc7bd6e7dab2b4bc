import { conversationsOf } from "@/domain";
import type { ContinuationLineage } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";

/** The most steps before the current one that a continue focus shows. */
export const CONTINUE_FOCUS_BEFORE = 50;

/** The steps that lead up to a message; null once it no longer exists. What is shown stays while it is reread. */
export function useLineage(conversationId: string, currentId: string) {
  const { relations } = useDatabase();
  const { value, failed, reload } = useLiveQuery({
    key: currentId,
    read: () => relations.getContinuationLineage(currentId, { before: CONTINUE_FOCUS_BEFORE, after: 0 }),
    rereadOn: (event) =>
      conversationsOf(event).includes(conversationId) &&
      (event.type.startsWith("message.") || event.type === "relation.removed"),
    keepPrevious: true,
  });
  const known = value === undefined ? "loading" : value;
  const lineage: ContinuationLineage | "loading" | "error" | null = failed ? "error" : known;
  return { lineage, reload };
}
