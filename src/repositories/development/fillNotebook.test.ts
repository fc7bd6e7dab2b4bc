/*
 * Checks that a fill keeps its promised counts and can be repeated. Each `fill` opens its own test
 * database and fills it with a fixed end time, so two results can be compared row by row.
 */
import { expect, test } from "vitest";
import { openTestDatabase, TEST_START_MS } from "@/testing/database";
import { createDevelopmentCommands } from "./commands";

async function fill() {
  const { db, driver } = await openTestDatabase();
  const { fillNotebook } = createDevelopmentCommands(db, driver, () => {});
  // Without the showcase, whose extra conversations and messages would upset the exact counts.
  const options = { messages: 1200, conversations: 20, now: TEST_START_MS, showcase: false };
  const count = async (rows: string, ...params: (string | number)[]) =>
    (await driver.getFirstAsync<{ count: number }>(`SELECT COUNT(*) AS count FROM ${rows}`, params))?.count;
  return { db, fillNotebook, count, filled: await fillNotebook(options) };
}

test("a filled notebook has the promised numbers", async () => {
  const { db, count, filled } = await fill();
  expect(await db.conversations.listConversations()).toHaveLength(20);
  expect(await count("messages WHERE created_at_ms <= ?", TEST_START_MS)).toBe(1200);
  // Half of 1200 goes to the first conversation.
  expect(await count("messages WHERE conversation_id = ?", filled.conversationIds[0] ?? "")).toBe(600);
  expect(await db.search.searchGlobal(filled.rareWord, { limit: 100 })).toHaveLength(30);
  // Every third of 1200 messages makes 400. The prefix query also covers "today's".
  expect(await count("search_fts(?)", `${filled.commonWord}*`)).toBe(400);
});

test("the same options give the same rows, and a second fill adds to them", async () => {
  const [first, second] = [await fill(), await fill()];
  expect(await first.db.portable.exportSnapshot()).toEqual(await second.db.portable.exportSnapshot());

  // The defaults include the showcase. The seed now comes from the rows of the first fill, so new
  // ids don't collide with the old.
  const { showcaseConversationId } = await first.fillNotebook();
  expect(await first.db.conversations.getConversation(showcaseConversationId ?? "")).toMatchObject({
    title: "Lisbon in April",
  });
});
