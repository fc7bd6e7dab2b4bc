import type { DomainEvent } from "@/domain";
import { createReadCache, type ReadCache } from "@/lib/readCache";

export type ConversationReadCache<Value> = ReadCache<Value, DomainEvent>;

/** Holds one small read for each conversation. `dropRule` names the conversations that an event outdates. */
export const createConversationReadCache = <Value>(
  dropRule: (event: DomainEvent) => readonly string[],
): ConversationReadCache<Value> => createReadCache({ outdatedBy: dropRule });
