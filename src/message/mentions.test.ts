/*
 * Checks the cache of mentions: how long an entry lives, which one gives way when it is full, what
 * warming reads and which events clear it. The tests share one cache, so each uses message ids of
 * its own.
 */
import { afterEach, expect, test, vi } from "vitest";
import { createDomainEventBus } from "@/domain";
import { peekMentions, rememberMentions, warmMentions } from "./mentions";

afterEach(() => void vi.useRealTimers());

test("an entry lives for five minutes", () => {
  vi.useFakeTimers({ now: 0 });
  rememberMentions("aging", 5, []);
  // The text's length is part of the key, so another length finds nothing.
  expect(peekMentions("aging", 6)).toBeUndefined();
  expect(peekMentions("aging", 5, 300_000)).toEqual([]);
  expect(peekMentions("aging", 5, 300_001)).toBeUndefined();
});

test("the 401st entry removes the first, even when that was stored again", () => {
  for (let index = 0; index < 400; index += 1) rememberMentions(`m${index}`, 1, []);
  // Storing an entry again does not renew its place in the queue.
  rememberMentions("m0", 1, []);
  rememberMentions("m400", 1, []);
  expect([peekMentions("m0", 1), peekMentions("m1", 1)]).toEqual([undefined, []]);
});

test("warming reads only what may hold a mention, goes on after a failure, and a change clears it", async () => {
  const mentionsOf = vi.fn((id: string) =>
    id === "broken" ? Promise.reject(new Error()) : Promise.resolve([]),
  );
  const db = { plan: { mentionsOf }, events: createDomainEventBus() };
  const items = Object.entries({ plain: "a", broken: "@a", good: "@a" }).map(([id, text]) => ({
    message: { id, text },
  }));
  await warmMentions(db, items);
  await warmMentions(db, items);
  // "plain" has no at sign and is never read. The second run skips "good", whose empty list counts
  // as cached, and tries "broken" again.
  expect(mentionsOf.mock.calls.flat()).toEqual(["broken", "good", "broken"]);

  db.events.emit({ type: "message.created", conversationId: "c", messageId: "other" });
  expect(peekMentions("good", 2)).toEqual([]);
  for (const change of [
    { type: "message.updated", conversationId: "c", messageId: "other" },
    { type: "conversation.purged", conversationId: "other" },
  ] as const) {
    // Each change empties the whole cache, even for an unrelated id, so the entry is stored anew
    // every time.
    rememberMentions("good", 2, []);
    db.events.emit(change);
    expect(peekMentions("good", 2)).toBeUndefined();
  }
});
