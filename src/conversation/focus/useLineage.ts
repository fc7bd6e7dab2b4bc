import { useEffect, useState } from "react";
import type { DomainEventBus } from "@/domain";
import { createGeneration } from "@/lib/generation";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { ContinuationLineage, RelationRepository } from "@/repositories/client";
import { useDomainEvents } from "@/shell/useDomainEvents";

/** The most steps before the current one that a continue focus shows. */
export const CONTINUE_FOCUS_BEFORE = 50;

export interface LineageSource {
  relations: Pick<RelationRepository, "getContinuationLineage">;
  events: DomainEventBus;
  conversationId: string;
  currentId: string;
}

/** The steps that lead up to a message; null once it no longer exists. What is shown stays while it is reread. */
export function useLineage({ relations, events, conversationId, currentId }: LineageSource) {
  const [generation] = useState(createGeneration);
  const [lineage, setLineage] = useState<ContinuationLineage | "loading" | "error" | null>("loading");
  const reload = useLatestCallback(async () => {
    const isCurrent = generation.next();
    const answer = await relations
      .getContinuationLineage(currentId, { before: CONTINUE_FOCUS_BEFORE, after: 0 })
      .catch(() => "error" as const);
    if (isCurrent()) setLineage(answer);
  });
  useEffect(() => {
    void reload();
    return generation.cancel;
  }, [reload, generation, relations, currentId]);
  useDomainEvents(events, ({ type, conversationId: changed }) => {
    if (changed === conversationId && (type.startsWith("message.") || type === "relation.removed"))
      void reload();
  });
  return { lineage, reload };
}
