/*
 * Sets and removes favourites and pins on messages, and lists them per conversation. Setting a
 * mark reads the live message, changes the row and lets the number of changed rows decide whether
 * an event is recorded and emitted, all in one transaction. Both lists come from one SQL template
 * that differs in kind and order, and leave out deleted messages and the collapsed sources of
 * merges.
 */
import { MessageNotFoundError } from "@/domain";
import { type RepositoryContext, withTransaction } from "../context";
import { recordConversationEvent } from "../conversations/eventLog";
import { readLiveMessage } from "../messages/liveMessage";
import { mediaPreviewSql, parseMediaPreview } from "../records/mediaPreview";
import { isCollapsedSource } from "../records/messageSelect";
import type { ConversationMarks, MarkedMessage, MessageMarkKind } from "./records";

const EVENT_EXCERPT_CODE_POINTS = 80;

const EVENT_KINDS = {
  pin: { set: "message_pinned", removed: "message_unpinned" },
  favorite: { set: "message_favorited", removed: "message_unfavorited" },
} as const;

// Starts from the marks, which are few, not from the conversation's messages.
const markedMessages = (kind: MessageMarkKind, order: string) => `
  SELECT m.id AS messageId, c.id AS conversationId, m.text, m.created_at_ms AS createdAt,
    k.marked_at_ms AS markedAt,
    (SELECT g.id FROM message_merges g WHERE g.destination_message_id = m.id AND EXISTS (
      SELECT 1 FROM message_merge_sources s
      JOIN messages original ON original.id = s.source_message_id AND original.deleted_at_ms IS NULL
      WHERE s.merge_id = g.id)) AS mergeId,
    ${mediaPreviewSql("m.id")} AS mediaJson
  FROM message_marks k
  CROSS JOIN messages m ON m.id = k.message_id AND m.deleted_at_ms IS NULL
  CROSS JOIN conversations c ON c.id = m.conversation_id AND c.deleted_at_ms IS NULL
  WHERE k.kind = '${kind}' AND m.conversation_id = ? AND NOT ${isCollapsedSource("m.id")}
  ORDER BY ${order}`;

/**
 * The id settles equal times, so the order stays the same from one read to the next.
 */
const FAVORITES = markedMessages("favorite", "k.marked_at_ms DESC, m.id DESC");
const PINS = markedMessages("pin", "m.created_at_ms, m.id");

/**
 * Whitespace is folded before the cut, so line breaks and indents don't use up the 80 places.
 * Spreading the string splits it by code points, which keeps a surrogate pair whole. A text that
 * is null or blank gives null, not an empty string.
 */
function eventExcerpt(text: string | null): string | null {
  const line = (text ?? "").replace(/\s+/g, " ").trim();
  return [...line].slice(0, EVENT_EXCERPT_CODE_POINTS).join("") || null;
}

export type MessageMarkRepository = ReturnType<typeof createMessageMarkRepository>;

export function createMessageMarkRepository(ctx: RepositoryContext) {
  async function list(sql: string, conversationId: string): Promise<MarkedMessage[]> {
    const rows = await ctx.driver.getAllAsync<MarkedMessage & { mediaJson: string | null }>(sql, [
      conversationId,
    ]);
    // `mediaJson` is taken out of the row, and `media` is left off altogether when there is no
    // preview, as the optional field of `MarkedMessage` expects.
    return rows.map(({ mediaJson, ...message }) => {
      const media = parseMediaPreview(mediaJson);
      return media ? { ...message, media } : message;
    });
  }

  return {
    async getConversationMarks(conversationId: string): Promise<ConversationMarks> {
      const [favorites, pins] = await Promise.all([
        list(FAVORITES, conversationId),
        list(PINS, conversationId),
      ]);
      return { favorites, pins };
    },

    /** Logs and announces only a real change; a mark that is set again keeps its first time. */
    setMessageMark: (messageId: string, kind: MessageMarkKind, on: boolean): Promise<void> =>
      withTransaction(ctx, async (ctx) => {
        const { driver } = ctx;
        const message = await readLiveMessage(driver, messageId);
        // A message in a trashed conversation counts as missing here too, even if it wasn't
        // deleted itself.
        if (!message) throw new MessageNotFoundError(messageId);
        // One reading of the clock serves both the mark and its event, so their times agree.
        const at = ctx.clock.now();
        // Not OR IGNORE, which would also swallow the table's refusal of an unknown kind.
        const { changes } = on
          ? await driver.runAsync(
              "INSERT INTO message_marks (message_id, kind, marked_at_ms) VALUES (?, ?, ?) ON CONFLICT DO NOTHING",
              [messageId, kind, at],
            )
          : await driver.runAsync("DELETE FROM message_marks WHERE message_id = ? AND kind = ?", [
              messageId,
              kind,
            ]);
        // Setting a mark that exists, or removing one that doesn't, changes no row and ends here
        // without an event.
        if (changes === 0) return;
        const { conversationId } = message;
        await recordConversationEvent(ctx, {
          conversationId,
          kind: EVENT_KINDS[kind][on ? "set" : "removed"],
          at,
          messageId,
          title: eventExcerpt(message.text),
        });
        ctx.emit({ type: "message.marked", conversationId, messageId });
      }),
  };
}
