/*
 * Checks how malformed text and impossible times are handled on their way into the database. Text
 * is stored in a repaired form that search can still find, whereas a bad time is refused before
 * anything is announced.
 */
import { expect, test } from "vitest";
import { findInconsistencies } from "@/testing/consistency";
import { openTestDatabase } from "@/testing/database";

// A lone surrogate becomes U+FFFD, one code unit for another, so offsets into the text stay valid.
// The NUL is kept as it is.
test.each([
  ["before\0after", "before\0after", "\0"],
  ["half\uD83Dafter", "half\uFFFDafter", "\uD83D"],
  ["\uDC00 after", "\uFFFD after", "\uFFFD"],
])("%j keeps its length and is found, as after a rebuild", async (text, stored, sign) => {
  const { db, driver } = await openTestDatabase();
  const { id: conversationId } = await db.conversations.createConversation({});
  const { id: messageId } = await db.sendMessage({ conversationId, text });
  expect((await db.messages.getMessage(messageId))?.text).toBe(stored);
  for (const query of ["after", sign])
    expect(await db.search.searchGlobal(query)).toMatchObject([{ messageId }]);
  expect(await findInconsistencies(driver)).toEqual([]);
});

test.each([Number.NaN, 1e300, -9e15])("the time %d is stored nowhere", async (at) => {
  const { db, events } = await openTestDatabase();
  const { id } = await db.conversations.createConversation({});
  // Empties the array in place, so that the creation above doesn't count in the last check.
  events.length = 0;
  const message = { conversationId: id, authorId: db.localUserId, text: "When?", createdAt: at };
  await expect(db.messages.createMessage(message)).rejects.toThrow(RangeError);
  await expect(db.conversations.createConversation({ createdAt: at })).rejects.toThrow(RangeError);
  await expect(db.conversations.touchConversation(id, at)).rejects.toThrow(RangeError);
  expect(events).toEqual([]);
});
