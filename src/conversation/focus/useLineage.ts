import { useState } from "react";
import { conversationsOf } from "@/domain";
import type { ContinuationLineage, RelationRepository } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";

/** How many steps before the current one a continue focus shows at first, and how many it adds. */
export const CONTINUE_FOCUS_BEFORE = 50;

const REACH = { before: CONTINUE_FOCUS_BEFORE, after: 0 };

async function readLineage(
  { getContinuationLineage }: Pick<RelationRepository, "getContinuationLineage">,
  currentId: string,
  pages: number,
): Promise<ContinuationLineage | null> {
  const lineage = await getContinuationLineage(currentId, REACH);
  const [first] = lineage?.nodes ?? [];
  if (pages === 1 || !lineage?.hasMoreBefore || !first) return lineage;
  const earlier = await readLineage({ getContinuationLineage }, first.messageId, pages - 1);
  if (!earlier) return lineage;
  return {
    ...lineage,
    nodes: [...earlier.nodes.slice(0, -1), ...lineage.nodes],
    hasMoreBefore: earlier.hasMoreBefore,
  };
}

/** The steps that lead up to a message; null once it no longer exists. What is shown stays while it is reread. */
export function useLineage(conversationId: string, currentId: string) {
  const { relations } = useDatabase();
  const [pages, setPages] = useState(1);
  const { value, failed, reload } = useLiveQuery({
    key: `${pages} ${currentId}`,
    read: () => readLineage(relations, currentId, pages),
    rereadOn: (event) =>
      conversationsOf(event).includes(conversationId) &&
      (event.type.startsWith("message.") || event.type === "relation.removed"),
    keepPrevious: true,
  });
  const known = value === undefined ? "loading" : value;
  const lineage: ContinuationLineage | "loading" | "error" | null = failed ? "error" : known;
  return { lineage, reload, readEarlier: () => setPages(pages + 1) };
}
