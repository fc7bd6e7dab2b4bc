import { copyMessageSearchDocuments } from "@/database";
import type { RepositoryContext } from "../context";
import { inSteps } from "./steps";

/** From the id of each copied message to the id of its copy. */
export type Copies = ReadonlyMap<string, string>;

/** The copies as the first parameter of a statement that reads them from `COPIES`. */
export const toCopyList = (copies: Iterable<[string, string]>): string =>
  JSON.stringify(Object.fromEntries(copies));

/** The copies as a table: `key` is the original's id and `value` the copy's. */
export const COPIES = "json_each(?1) copy";

const COPY_MESSAGES = `
  INSERT INTO messages (id, conversation_id, author_id, text, created_at_ms, updated_at_ms, edited_at_ms)
  SELECT copy.value, ?2, m.author_id, coalesce(m.text, ''), m.created_at_ms, m.created_at_ms, m.edited_at_ms
  FROM ${COPIES} CROSS JOIN messages m ON m.id = copy.key`;

const COPY_DECORATION = [
  `INSERT INTO message_marks (message_id, kind, marked_at_ms)
   SELECT copy.value, k.kind, k.marked_at_ms
   FROM ${COPIES} CROSS JOIN message_marks k ON k.message_id = copy.key`,
  `INSERT INTO message_text_marks (message_id, mark_type, start_utf16, end_utf16)
   SELECT copy.value, t.mark_type, t.start_utf16, t.end_utf16
   FROM ${COPIES} CROSS JOIN message_text_marks t ON t.message_id = copy.key`,
  `INSERT INTO message_assets (message_id, asset_id, position)
   SELECT copy.value, ma.asset_id, ma.position
   FROM ${COPIES} CROSS JOIN message_assets ma ON ma.message_id = copy.key
   CROSS JOIN assets a ON a.id = ma.asset_id AND a.collected_at_ms IS NULL`,
];

/** Copies the live messages of a conversation into another, with their marks and attachments. */
export async function copyMessages(ctx: RepositoryContext, from: string, to: string): Promise<Copies> {
  const originals = await ctx.driver.getAllAsync<{ id: string }>(
    "SELECT id FROM messages WHERE conversation_id = ? AND deleted_at_ms IS NULL ORDER BY created_at_ms, id",
    [from],
  );
  const copies = new Map(originals.map(({ id }) => [id, ctx.ids.create()]));
  await inSteps(ctx, [...copies], async ({ driver }, part) => {
    const list = toCopyList(part);
    await driver.runAsync(COPY_MESSAGES, [list, to]);
    await copyMessageSearchDocuments(driver, to, list);
    for (const sql of COPY_DECORATION) await driver.runAsync(sql, [list]);
  });
  return copies;
}
