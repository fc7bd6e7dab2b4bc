/*
 * Tests the cache of a chat's title, veil, background and tags against a test database: when loads
 * are shared, how long an entry may be used, and which events outdate it. `load` goes through a
 * counting query, while `peekChatChrome` looks at the stored entry without loading.
 */
import { expect, test, vi } from "vitest";
import { createDomainEventBus } from "@/domain";
import { storedValues } from "@/platform/fakes/keyValue";
import type { Tag } from "@/repositories/client";
import { openTestDatabase } from "@/testing/database";
import { dropChatChrome, loadChatChrome, peekChatChrome } from "./chatChrome";
import { readVeil, writeVeil } from "./veil";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

async function openConversation() {
  const { db } = await openTestDatabase();
  const { id } = await db.conversations.createConversation({ title: "Lisbon" });
  // Starts the test without an entry, whatever creating the conversation may have left behind.
  dropChatChrome(id);
  // Wraps the real query, so results are genuine and the calls can be counted.
  const query = vi.fn(db.plan.chatChrome);
  const source = { events: db.events, plan: { chatChrome: query } };
  return { db, id, query, load: (conversationId = id) => loadChatChrome(source, conversationId) };
}

test("loads under way are shared, but a finished one never answers the next", async () => {
  const { id, query, load } = await openConversation();
  const [first, second] = await Promise.all([load(), load()]);
  expect(second).toBe(first);
  expect(peekChatChrome(id)).toMatchObject({ title: "Lisbon", veil: 0.55, backgroundUri: null });
  expect(query).toHaveBeenCalledTimes(1);

  await load();
  expect(query).toHaveBeenCalledTimes(2);
  // Looks from 300,001 ms ahead, one millisecond past five minutes, where the entry no longer
  // counts. Passing the time in spares the test a wait.
  expect(peekChatChrome(id, Date.now() + 300_001)).toBeUndefined();
});

test("a change during a load lets it answer, but not be stored", async () => {
  const { db, id, load } = await openConversation();
  // Not awaited, so that the event arrives while the query is still under way.
  const loading = load();
  db.events.emit({ type: "conversation.updated", conversationId: id });
  expect(await loading).not.toBeNull();
  expect(peekChatChrome(id)).toBeUndefined();
});

test("a message leaves the entry; a new background, veil or tag outdates it", async () => {
  const { db, id, load } = await openConversation();
  const tag = (await db.plan.createTag("trips", "ink")) as Tag;
  await load();
  await db.sendMessage({ conversationId: id, text: "tram 28" });
  expect(peekChatChrome(id)).toBeDefined();
  const changes = [
    () => db.plan.setBackground(id, null),
    () => writeVeil(id, 0.7, db.events),
    () => db.plan.toggleTag(id, tag.id),
  ];
  // Loads again before each change: without a fresh entry, finding none afterwards would prove
  // nothing.
  for (const change of changes) {
    await load();
    await change();
    expect(peekChatChrome(id)).toBeUndefined();
  }
  // The last load picks up what the loop left: the veil of 0.7 and the tag, which was toggled once
  // and so is on.
  expect(await load()).toMatchObject({ veil: 0.7, tags: [tag] });
});

test("there is no chrome without a conversation or without a database", async () => {
  const { id, load } = await openConversation();
  // Covers both ways to null: an id the database doesn't know, and no source at all.
  expect([await load("gone"), await loadChatChrome(null, id)]).toEqual([null, null]);
});

test("a veil is one of its steps", () => {
  writeVeil("dark", 0.9, createDomainEventBus());
  storedValues.set("orvelline.background.veil.odd", "0.5");
  // 0.9 is a step and comes back as written. The stored 0.5 isn't one, so it reads as 0.55, just
  // like a conversation with nothing stored.
  expect(["dark", "odd", "none"].map(readVeil)).toEqual([0.9, 0.55, 0.55]);
});
