/*
 * Drives a test database through 1500 random commands and compares what four conversation caches
 * hold with fresh reads. After each command one conversation is picked from those that events have
 * touched, its held values are checked, and then its caches are loaded for a later step to check.
 */
import { expect, test, vi } from "vitest";
import { loadConversationMarks, peekConversationMarks } from "@/conversation/marks/conversationMarks";
import { loadChatChrome, peekChatChrome } from "@/conversation/screen/chrome/chatChrome";
import {
  loadLatestItems,
  peekLatestItems,
  TIMELINE_PAGE_SIZE,
} from "@/conversation/timeline/data/latestItems";
import {
  loadConversationEvents,
  peekConversationEvents,
} from "@/conversation/timeline/events/conversationEvents";
import { conversationsOf } from "@/domain";
import { openTestDatabase } from "@/testing/database";
import { createRandom } from "@/testing/random";
import { createRandomCommands } from "@/testing/randomCommands";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

interface CachedRead {
  peek(conversationId: string): unknown;
  load(conversationId: string): Promise<unknown>;
  /** Past the cache. */
  read(conversationId: string): Promise<unknown>;
}

test("through random commands no cache holds what a fresh read wouldn't find", async () => {
  const { db, clock, events } = await openTestDatabase();
  const { events: bus, timeline, marks, conversationEvents } = db;
  const loadChrome = (id: string) => loadChatChrome(db, id);
  const caches: Record<string, CachedRead> = {
    items: {
      peek: (id) => peekLatestItems(id, TIMELINE_PAGE_SIZE),
      load: (id) => loadLatestItems(bus, timeline, id, TIMELINE_PAGE_SIZE),
      read: (id) => timeline.getLatestItems(id, TIMELINE_PAGE_SIZE),
    },
    marks: {
      peek: peekConversationMarks,
      load: (id) => loadConversationMarks(bus, marks, id),
      read: marks.getConversationMarks,
    },
    events: {
      peek: peekConversationEvents,
      load: (id) => loadConversationEvents(bus, conversationEvents, id),
      read: (id) => conversationEvents.listConversationEvents(id),
    },
    chrome: { peek: peekChatChrome, load: loadChrome, read: loadChrome },
  };
  // The seeds are fixed and separate: one picks the conversation to look at, the other makes the
  // commands.
  const random = createRandom(1);
  const commands = createRandomCommands(2);
  /** The events of each conversation since it was last looked at, also of one that was deleted or erased. */
  const since = new Map<string, string[]>();

  for (let step = 1; step <= 1500; step++) {
    clock.advance();
    await commands.run(db, await commands.next(db));
    // Splicing empties the shared array in place, so each event is noted only once, under every
    // conversation it concerns.
    for (const event of events.splice(0))
      for (const id of conversationsOf(event)) since.set(id, [...(since.get(id) ?? []), event.type]);

    // Ids are never removed from the map, so a conversation that is gone can still be picked.
    const id = random.pick([...since.keys()]);
    for (const [name, { peek, load, read }] of Object.entries(caches)) {
      const held = peek(id);
      // Holding nothing is always allowed; only a held value that differs from the fresh read
      // fails. The message names the cache and the events since the last look, which narrows down
      // the one that should have cleared it.
      if (held !== undefined) expect(held, `${name} after ${since.get(id)}`).toEqual(await read(id));
      // Loading must follow the comparison, since a value loaded before it could hide a stale one.
      await load(id);
    }
    since.set(id, []);
  }
}, 120_000);
