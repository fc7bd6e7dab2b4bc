/*
 * Runs the activity queries against a scene with live, edited, deleted, archived and trashed
 * material and checks the exact counts. The first test spreads writes over two days and leaves a
 * third empty, the second covers the order of links, and the last covers refused arguments.
 */
import { expect, test } from "vitest";
import { DAY_MS } from "@/domain";
import { TEST_START_MS } from "@/testing/database";
import { openScene } from "@/testing/scenes";

/**
 * Each end is the next start, so day(0), day(1) and day(2) are contiguous, while day(0) and day(2)
 * leave a gap.
 */
const day = (index: number) => ({
  startInstant: TEST_START_MS + index * DAY_MS,
  endInstant: TEST_START_MS + (index + 1) * DAY_MS,
});

test("days, summaries and totals count live messages, those of archived conversations too", async () => {
  const { db, home, clock, send, merge, conversation, trash } = await openScene();
  const [archived, trashed] = [await conversation("Archived"), await conversation()];
  await send("trashed", { conversationId: trashed });
  await db.deleteMessage({ messageId: await send("deleted") });
  const first = await send("first");
  const firstAt = clock.now();
  // Everything from here falls on day 1, whose start is included, so the edit of "first" counts
  // there although its creation counts on day 0.
  clock.set(day(1).startInstant);
  await db.editMessage({ messageId: first, text: "first, edited" });
  const old = await send("old", { conversationId: archived });
  const { message: combined } = await merge(
    await send("r", { replyToMessageId: first }),
    await send("c", { continueFromMessageId: first }),
  );
  await db.conversations.archiveConversation(archived);
  await trash(trashed);
  const { activity } = db;

  // Day 0 keeps "first" alone, as the other two are deleted or in the trash. Day 1 has "old", "r",
  // "c" and the merged message, plus one edit.
  expect(await activity.getActivityDays([day(0), day(1), day(2)])).toEqual([
    { created: 1, edited: 0 },
    { created: 4, edited: 1 },
    { created: 0, edited: 0 },
  ]);
  expect(await activity.getActivityDays([day(1)], { conversationId: archived })).toEqual([
    { created: 1, edited: 0 },
  ]);
  expect(await activity.getActivityDaySummary(day(1))).toEqual({
    created: 4,
    edited: 1,
    conversationCount: 2,
    replies: 1,
    continues: 1,
    merges: 1,
    conversations: [
      { conversationId: home, title: "Notes", created: 3, edited: 1, messageId: first },
      { conversationId: archived, title: "Archived", created: 1, edited: 0, messageId: old },
    ],
  });
  // The limit shortens the list and not the sums: home alone has 3 created, yet the total stays 4.
  expect(await activity.getActivityDaySummary(day(1), 1)).toMatchObject({
    created: 4,
    conversations: [{ edited: 1 }],
  });
  expect(await activity.getActivityDaySummary(day(2))).toMatchObject({
    created: 0,
    replies: 0,
    conversations: [],
  });
  expect(await activity.getFirstActivityAt()).toBe(firstAt);
  expect(await activity.getFirstActivityAt({ conversationId: trashed })).toBeNull();
  // The four are "first", "r", "c" and the merged message; the sources of a merge still count.
  expect(await activity.getConversationTotals(home)).toEqual({
    messageCount: 4,
    editedCount: 1,
    firstAt,
    lastAt: combined.createdAt,
  });
  expect(await activity.getConversationTotals(trashed)).toMatchObject({ messageCount: 0, firstAt: null });
});

test("links come newest first, without those of collapsed messages", async () => {
  const { db, home, send, merge } = await openScene();
  await send("https://a.example and http://b.example");
  await merge(await send("https://hidden.example"), await send("bare.com"));
  await send("HTTPS://c.example");
  const links = await db.activity.getConversationLinks(home);
  // Newest message first, and within one message in the order of its text, so a comes before b.
  expect(links.map((link) => link.host)).toEqual(["c.example", "a.example", "b.example"]);
});

test("arguments out of range are refused", async () => {
  const { activity } = (await openScene()).db;
  // Wrapped in functions, so that no call starts before its own expectation is waiting for the
  // rejection.
  const cases: [() => Promise<unknown>, string][] = [
    [() => activity.getActivityDays([]), "Expected 1–31 contiguous days"],
    [() => activity.getActivityDays([day(0), day(2)]), "Non-contiguous activity days"],
    [() => activity.getActivityDaySummary({ startInstant: 5, endInstant: 5 }), "Invalid activity day range"],
    [() => activity.getActivityDaySummary(day(0), 51), "Invalid conversation limit"],
    [() => activity.getActivityDaySummary(day(0), 2.5), "Invalid conversation limit"],
  ];
  for (const [read, message] of cases) await expect(read()).rejects.toEqual(new RangeError(message));
});
