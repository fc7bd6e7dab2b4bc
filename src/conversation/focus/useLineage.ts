import { useRef } from "react";
import { conversationsOf } from "@/domain";
import type { ContinuationLineage, LineageNode, RelationRepository } from "@/repositories/client";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useLiveQuery } from "@/shell/useLiveQuery";

/** How many steps before the current one a continue focus shows at first, and how many it adds. */
const CONTINUE_FOCUS_BEFORE = 50;

const REACH = { before: CONTINUE_FOCUS_BEFORE, after: 0 };

interface Thought extends ContinuationLineage {
  /** The last step that follows the message in the timeline's row, or the message itself. */
  latestId: string;
}

/** Reads back from a message until the steps suffice, or the thought begins. */
async function readLineage(
  { getContinuationLineage }: Pick<RelationRepository, "getContinuationLineage">,
  currentId: string,
  suffices: (steps: readonly LineageNode[]) => boolean,
): Promise<ContinuationLineage | null> {
  let lineage = await getContinuationLineage(currentId, REACH);
  while (lineage?.hasMoreBefore && !suffices(lineage.nodes)) {
    const [first, ...later] = lineage.nodes;
    const earlier = first && (await getContinuationLineage(first.messageId, REACH));
    if (!earlier) return lineage;
    lineage = { ...lineage, nodes: [...earlier.nodes, ...later], hasMoreBefore: earlier.hasMoreBefore };
  }
  return lineage;
}

/**
 * The steps that lead up to a message, back to the sought one at least; null once the message no longer exists. What
 * is shown stays while it is reread.
 */
export function useLineage(conversationId: string, currentId: string, soughtId: string | null) {
  const { relations, navigation } = useDatabase();
  /** The step at which the shown ones begin, once the sought one is there. They would move under a reader if it changed. */
  const first = useRef<string | null>(null);
  /** The step above which more was asked for. */
  const above = useRef<string | null>(null);
  const suffices = (steps: readonly LineageNode[]) => {
    const from = first.current ?? soughtId;
    const at = steps.findIndex(({ messageId }) => messageId === from);
    return from === null || at > 0 || (at === 0 && above.current !== from);
  };
  const { value, failed, reload } = useLiveQuery({
    key: currentId,
    async read(): Promise<Thought | null> {
      const [lineage, place] = await Promise.all([
        readLineage(relations, currentId, suffices),
        navigation.resolveConversationTarget(currentId),
      ]);
      if (!lineage) return null;
      const { nodes } = lineage;
      const at = nodes.findIndex(({ messageId }) => messageId === first.current);
      const start = above.current === first.current ? 0 : Math.max(0, at);
      first.current = nodes[start]?.messageId ?? null;
      const backbone = place.status === "available" ? place.flow.backbone : null;
      return {
        ...lineage,
        nodes: nodes.slice(start),
        hasMoreBefore: lineage.hasMoreBefore || start > 0,
        latestId: backbone?.endpointMessageId ?? currentId,
      };
    },
    rereadOn: (event) =>
      conversationsOf(event).includes(conversationId) &&
      (event.type.startsWith("message.") || event.type === "relation.removed"),
    keepPrevious: true,
  });
  const known = value === undefined ? "loading" : value;
  const lineage: Thought | "loading" | "error" | null = failed ? "error" : known;
  function readEarlier() {
    above.current = first.current;
    void reload();
  }
  return { lineage, reload, readEarlier };
}
