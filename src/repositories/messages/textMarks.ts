import type { SqlDriver } from "@/database";
import { normalizeMarks, type TextMark } from "@/domain";
import { LIST, toList } from "../sqlList";

/** The marks of each message, by start and then by the type's name. A message without marks has no entry. */
export async function readMessageTextMarks(
  driver: SqlDriver,
  messageIds: readonly string[],
): Promise<Map<string, TextMark[]>> {
  const marksByMessage = new Map<string, TextMark[]>();
  if (messageIds.length === 0) return marksByMessage;
  const rows = await driver.getAllAsync<TextMark & { messageId: string }>(
    `SELECT message_id AS messageId, start_utf16 AS start, end_utf16 AS "end", mark_type AS type
     FROM message_text_marks WHERE message_id IN ${LIST}
     ORDER BY message_id, start_utf16, mark_type`,
    [toList(messageIds)],
  );
  for (const { messageId, start, end, type } of rows) {
    const marks = marksByMessage.get(messageId) ?? [];
    marks.push({ start, end, type });
    marksByMessage.set(messageId, marks);
  }
  return marksByMessage;
}

/** Replaces all marks of a message inside the caller's transaction, and answers the normalised list stored. */
export async function replaceMessageTextMarks(
  driver: SqlDriver,
  messageId: string,
  marks: readonly TextMark[],
  text: string,
): Promise<TextMark[]> {
  const normalized = normalizeMarks(marks, text);
  await driver.runAsync("DELETE FROM message_text_marks WHERE message_id = ?", [messageId]);
  for (const { start, end, type } of normalized) {
    await driver.runAsync(
      "INSERT INTO message_text_marks (message_id, mark_type, start_utf16, end_utf16) VALUES (?, ?, ?, ?)",
      [messageId, type, start, end],
    );
  }
  return normalized;
}
