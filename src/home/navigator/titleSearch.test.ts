/*
 * Runs the title search against a real test database to check paging, cancelling and a cursor that
 * doesn't advance.
 */
import { expect, test } from "vitest";
import { uuidIdGenerator } from "@/database";
import { openTestDatabase } from "@/testing/database";
import { spatialTitleMatches } from "./titleSearch";

test("titles are found beyond one page, and a cursor that stands still is a failure", async () => {
  const { db } = await openTestDatabase({ ids: uuidIdGenerator });
  // One more than a page of 100, so the last title is found only by following the cursor.
  for (let index = 0; index < 101; index++)
    await db.conversations.createConversation({ title: `Trip ${index}` });
  expect((await spatialTitleMatches(db.search, "trip", () => false))?.size).toBe(101);
  expect(await spatialTitleMatches(db.search, "trip", () => true)).toBeNull();

  // Ignores the cursor it is given and returns the first page again, so the second answer ends on
  // the same document.
  const stuck = { searchGlobal: () => db.search.searchGlobal("trip", { limit: 100 }) };
  await expect(spatialTitleMatches(stuck, "trip", () => false)).rejects.toThrow("spatial-search-cursor");
});
