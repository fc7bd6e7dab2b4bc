import type { SqlDriver } from "@/database";
import { HEADING_TYPES } from "@/domain";
import { type RepositoryContext, withTransaction } from "../context";
import { readLiveMessage } from "../messages/liveMessage";
import type { HeadingMatch, Mention, MentionView } from "./records";

const IS_HEADING = `h.mark_type IN ('${HEADING_TYPES.join("', '")}')`;
const MENTION_FIELDS =
  'mm.start_utf16 AS start, mm.end_utf16 AS "end", mm.target_message_id AS targetMessageId, mm.label';

/** Marks count UTF-16 units and SQL counts code points, so a heading is cut out of its text here. */
interface HeadingRow {
  text: string | null;
  start_utf16: number;
  end_utf16: number;
}

const labelOf = (heading: HeadingRow) =>
  (heading.text ?? "").slice(heading.start_utf16, heading.end_utf16).trim();

async function writeMentions(driver: SqlDriver, messageId: string, mentions: readonly Mention[]) {
  for (const { start, end, targetMessageId, label } of mentions) {
    await driver.runAsync(
      `INSERT OR REPLACE INTO message_mentions (message_id, start_utf16, end_utf16, target_message_id, label)
       VALUES (?, ?, ?, ?, ?)`,
      [messageId, start, end, targetMessageId, label],
    );
  }
}

/** Where a range of the old text starts in the new one, if its words are still there. */
function startAfterEdit({ start, end }: Mention, previous: string, next: string): number {
  if (next.startsWith(previous.slice(0, end))) return start;
  if (next.endsWith(previous.slice(start))) return start + next.length - previous.length;
  // The text changed on both sides: words that stand exactly once, before and after, are still the same ones.
  const words = previous.slice(start, end);
  const standsOnce = (text: string) =>
    text.includes(words) && text.indexOf(words) === text.lastIndexOf(words);
  return standsOnce(previous) && standsOnce(next) ? next.indexOf(words) : start;
}

/** A mention shifts with its words; one that no longer reads its label is gone. */
function mentionAfterEdit(mention: Mention, previous: string, next: string): Mention[] {
  const start = startAfterEdit(mention, previous, next);
  const end = start + mention.end - mention.start;
  const words = next.slice(start, end);
  return words === mention.label || words === `@${mention.label}` ? [{ ...mention, start, end }] : [];
}

/** "@Week 1" must not take the words of "@Week 12". Every other place stays where it is. */
const hideNames = (text: string, names: readonly string[]) =>
  [...names]
    .sort((a, b) => b.length - a.length)
    .reduce((rest, name) => rest.replaceAll(`@${name}`, "\0".repeat(name.length + 1)), text);

/** Keeps a message's mentions on their words; belongs in the transaction that changes its text. */
export async function carryMentionsAcrossEdit(
  driver: SqlDriver,
  messageId: string,
  previousText: string,
  nextText: string,
): Promise<void> {
  if (previousText === nextText) return;
  // The last one written wins a place on which two land: the one that stayed.
  const mentions = await driver.getAllAsync<Mention>(
    `SELECT ${MENTION_FIELDS} FROM message_mentions mm WHERE mm.message_id = ? ORDER BY mm.start_utf16 DESC`,
    [messageId],
  );
  if (mentions.length === 0) return;
  await driver.runAsync("DELETE FROM message_mentions WHERE message_id = ?", [messageId]);
  const carried = mentions.flatMap((mention) => {
    const names = mentions.map(({ label }) => label).filter(({ length }) => length > mention.label.length);
    return mentionAfterEdit(mention, hideNames(previousText, names), hideNames(nextText, names));
  });
  await writeMentions(driver, messageId, carried);
}

export function createMentionFeatures(ctx: RepositoryContext) {
  const { driver } = ctx;

  async function firstHeadingOf(messageId: string): Promise<string | null> {
    const heading = await driver.getFirstAsync<HeadingRow>(
      `SELECT m.text, h.start_utf16, h.end_utf16
       FROM message_text_marks h JOIN messages m ON m.id = h.message_id
       WHERE h.message_id = ? AND ${IS_HEADING} ORDER BY h.start_utf16 LIMIT 1`,
      [messageId],
    );
    return (heading && labelOf(heading)) || null;
  }

  return {
    /** Replaces a mention with the same start; the message's other mentions stay. */
    saveMentions: (messageId: string, mentions: readonly Mention[]): Promise<void> =>
      withTransaction(ctx, async ({ driver, emit }) => {
        await writeMentions(driver, messageId, mentions);
        const message = await readLiveMessage(driver, messageId);
        if (message) emit({ type: "message.updated", conversationId: message.conversationId, messageId });
      }),

    async mentionsOf(messageId: string): Promise<MentionView[]> {
      const rows = await driver.getAllAsync<Mention & { conversationId: string | null; live: number }>(
        `SELECT ${MENTION_FIELDS}, t.conversation_id AS conversationId,
           t.id IS NOT NULL AND t.deleted_at_ms IS NULL AS live
         FROM message_mentions mm LEFT JOIN messages t ON t.id = mm.target_message_id
         WHERE mm.message_id = ? ORDER BY mm.start_utf16`,
        [messageId],
      );
      const views: MentionView[] = [];
      for (const { live, ...mention } of rows) {
        const currentLabel = live ? await firstHeadingOf(mention.targetMessageId) : null;
        views.push({ ...mention, currentLabel, available: live === 1 });
      }
      return views;
    },

    /** The newest first. */
    async searchHeadings(query: string): Promise<HeadingMatch[]> {
      // A long text may hold many headings, so it is read once for all of them.
      const rows = await driver.getAllAsync<
        Omit<HeadingMatch, "label"> & { text: string | null; rangesJson: string }
      >(
        `SELECT m.id AS messageId, c.id AS conversationId, c.title AS conversationTitle,
           substr(m.text, 1, headings.last_end) AS text, headings.ranges_json AS rangesJson
         FROM (SELECT h.message_id, max(h.end_utf16) AS last_end,
             json_group_array(json_array(h.start_utf16, h.end_utf16)) AS ranges_json
           FROM message_text_marks h WHERE ${IS_HEADING} GROUP BY h.message_id) headings
         CROSS JOIN messages m ON m.id = headings.message_id AND m.deleted_at_ms IS NULL
         CROSS JOIN conversations c ON c.id = m.conversation_id AND c.deleted_at_ms IS NULL
         ORDER BY m.created_at_ms DESC`,
      );
      const wanted = query.trim().toLowerCase();
      return rows.flatMap(({ text, rangesJson, ...place }) =>
        (JSON.parse(rangesJson) as [number, number][])
          .map(([start_utf16, end_utf16]) => labelOf({ text, start_utf16, end_utf16 }))
          .filter((label) => label !== "" && label.toLowerCase().includes(wanted))
          .map((label) => ({ ...place, label })),
      );
    },
  };
}
