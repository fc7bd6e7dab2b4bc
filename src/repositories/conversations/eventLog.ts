import type { RepositoryContext } from "../context";
import { BOUND_LIMIT, clamp } from "../paging";
import { LIST, toList } from "../sqlList";
import type { ConversationEvent, ConversationEventKind } from "./types";

const DEFAULT_LIMIT = 200;
const MAX_LIMIT = 1000;

const LIST_SQL = `SELECT e.id, e.conversation_id AS conversationId, e.kind, e.created_at_ms AS createdAt,
    e.message_id AS messageId,
    CASE WHEN e.kind = 'conversation_renamed' THEN e.title END AS title,
    CASE WHEN e.kind <> 'conversation_renamed' THEN e.title END AS excerpt
  FROM conversation_events e
  JOIN conversations c ON c.id = e.conversation_id AND c.deleted_at_ms IS NULL
  LEFT JOIN messages m ON m.id = e.message_id
  WHERE e.conversation_id = ? AND m.deleted_at_ms IS NULL
  ORDER BY e.created_at_ms DESC, e.id DESC ${BOUND_LIMIT}`;

interface ConversationEventInput {
  conversationId: string;
  kind: ConversationEventKind;
  at: number;
  messageId?: string | null;
  /** The new title of a rename; for the other kinds, the message's excerpt. */
  title?: string | null;
}

/** Writes one entry inside the caller's transaction, so that it stands or falls with the change. */
export async function recordConversationEvent(
  ctx: RepositoryContext,
  event: ConversationEventInput,
): Promise<void> {
  const { conversationId, kind, at, messageId = null, title = null } = event;
  await ctx.driver.runAsync(
    `INSERT INTO conversation_events (id, conversation_id, kind, created_at_ms, message_id, title)
     VALUES (?, ?, ?, ?, ?, ?)`,
    [ctx.ids.create(), conversationId, kind, at, messageId, title],
  );
}

/**
 * Reports a change of each conversation whose events still quote the messages although these were moved away.
 * `messages` selects the messages by `ids`.
 */
export async function announceToQuoting(
  { driver, emit }: RepositoryContext,
  ids: readonly string[],
  messages = LIST,
): Promise<void> {
  const quoting = await driver.getAllAsync<{ id: string }>(
    `SELECT DISTINCT e.conversation_id AS id FROM conversation_events e
     JOIN conversations c ON c.id = e.conversation_id AND c.deleted_at_ms IS NULL
     JOIN messages m ON m.id = e.message_id AND m.conversation_id <> c.id
     WHERE e.message_id IN ${messages}`,
    [toList(ids)],
  );
  for (const { id } of quoting) emit({ type: "conversation.updated", conversationId: id });
}

export type ConversationEventRepository = ReturnType<typeof createConversationEventRepository>;

export function createConversationEventRepository({ driver }: RepositoryContext) {
  return {
    /** The newest events, oldest first, without those about deleted messages. */
    async listConversationEvents(
      conversationId: string,
      limit = DEFAULT_LIMIT,
    ): Promise<ConversationEvent[]> {
      const events = await driver.getAllAsync<ConversationEvent>(LIST_SQL, [
        conversationId,
        clamp(limit, 1, MAX_LIMIT),
      ]);
      return events.reverse();
    },
  };
}
