/*
 * Keeps a document's text marks as rows of UTF-16 ranges. A toggle checks the range against the
 * caller's text, then reads the marks, computes the new set with `toggleMark` and rewrites the
 * rows, all in one transaction so that two toggles can't mix their sets. Clearing is the same
 * rewrite with an empty set.
 */
import type { SqlDriver } from "@/database";
import {
  InvalidAssetTextMarkError,
  isRangeMarked,
  type TextMark,
  type TextMarkType,
  type TextRange,
  toggleMark,
} from "@/domain";
import { assertLiveAsset } from "../assets/rows";
import { type RepositoryContext, withTransaction } from "../context";
import { isRangeOf } from "../excerpts/range";

const MAX_ASSET_TEXT_LENGTH = 50_000_000;

const readMarks = (driver: SqlDriver, assetId: string) =>
  driver.getAllAsync<TextMark>(
    `SELECT start_utf16 AS start, end_utf16 AS "end", mark_type AS type
     FROM asset_text_marks WHERE asset_id = ? ORDER BY start_utf16, mark_type`,
    [assetId],
  );

/**
 * Needs a transaction around it, as both callers give it: a failure after the delete would
 * otherwise lose the old marks.
 */
async function replaceMarks(driver: SqlDriver, assetId: string, marks: readonly TextMark[]): Promise<void> {
  await driver.runAsync("DELETE FROM asset_text_marks WHERE asset_id = ?", [assetId]);
  for (const { type, start, end } of marks) {
    await driver.runAsync(
      "INSERT INTO asset_text_marks (asset_id, mark_type, start_utf16, end_utf16) VALUES (?, ?, ?, ?)",
      [assetId, type, start, end],
    );
  }
}

/** Marks over the text extracted from a document. That text isn't stored: the caller passes it each time. */
export function createAssetTextMarkRepository(ctx: RepositoryContext) {
  return {
    list: (assetId: string) => readMarks(ctx.driver, assetId),

    async toggle(
      assetId: string,
      range: TextRange,
      type: TextMarkType,
      text: string,
    ): Promise<{ marked: boolean; marks: TextMark[] }> {
      if (!isRangeOf(text, range) || text.length > MAX_ASSET_TEXT_LENGTH)
        throw new InvalidAssetTextMarkError();
      return withTransaction(ctx, async ({ driver }) => {
        await assertLiveAsset(driver, assetId);
        // One toggle can split a mark: 4–5 inside a highlight of 0–9 leaves 0–4 and 5–9, so
        // `marked` is false.
        const marks = toggleMark(await readMarks(driver, assetId), range, type, text);
        await replaceMarks(driver, assetId, marks);
        return { marked: isRangeMarked(marks, range, type), marks };
      });
    },

    clear: (assetId: string) => withTransaction(ctx, ({ driver }) => replaceMarks(driver, assetId, [])),
  };
}
