/*
 * Runs the timeline store against a test conversation: messages are written through the database,
 * and their events reach the timeline when a test hands them over. Single reads can be made to
 * fail or be held back, which lets a test decide the order in which answers arrive. Where a test
 * counts changes it uses seq, which starts at 1 with the first load and rises by one with each
 * change.
 */
import { describe, expect, it } from "vitest";
import type { TimelineProjectionRepository } from "@/repositories/client";
import { openTestConversation } from "@/testing/conversation";
import { loadLatestItems, peekLatestItems } from "./latestItems";
import type { TimelineSource } from "./loadStretch";
import { createTimelineItems } from "./timelineItems";

async function openTimeline(count: number) {
  const notebook = await openTestConversation();
  const { db, conversationId } = notebook;
  const ids: string[] = [];
  for (let n = 0; n < count; n++) ids.push((await notebook.send(`note ${n}`)).id);
  // A copy, so that a test can replace single reads here and later restore them from db.timeline.
  // The timeline holds this same object and sees both.
  const repository: TimelineProjectionRepository = { ...db.timeline };
  const source: TimelineSource = {
    repository,
    conversationId,
    localUserId: db.localUserId,
    navigation: db.navigation,
  };
  const items = createTimelineItems(source);
  return {
    ...notebook,
    ids,
    source,
    items,
    repository,
    state: items.store.getSnapshot,
    shown: () => items.store.getSnapshot().rows.map((row) => row.id),
    /** Hands the timeline every event since the last call. */
    async deliver() {
      // Each event is finished before the next one starts, so each is applied by itself. Tests of
      // events that come together use Promise.all instead.
      for (const event of notebook.events.splice(0)) await items.handleEvent(event);
    },
    /** The next call of this read takes its answer at once, and gives it when the returned function is called. */
    holdNext<Name extends keyof TimelineProjectionRepository>(name: Name) {
      let release = () => {};
      const released = new Promise<void>((resolve) => {
        release = resolve;
      });
      const read = repository[name];
      const held = async (...args: unknown[]) => {
        // The original goes back before anything is awaited, so only one call is held and a
        // repeated read during the wait runs normally.
        repository[name] = read;
        // The read starts right away and only its answer waits. It therefore shows the database as
        // it was at the call, not at the release.
        return (await Promise.all([Reflect.apply(read, repository, args), released]))[0];
      };
      Object.assign(repository, { [name]: held });
      return release;
    },
  };
}

describe("pages", () => {
  it.each([
    [130, [50, 100, 130]],
    [50, [50, 50]],
  ])("%i messages load as %j", async (count, sizes) => {
    const { items, source, state, shown, ids } = await openTimeline(count);
    await items.load(source);
    const seen = [shown().length];
    while (state().hasOlder) {
      // The second call finds loadingOlder already set by the first and returns without a read.
      await Promise.all([items.loadOlder(), items.loadOlder()]);
      seen.push(shown().length);
    }
    expect(seen).toEqual(sizes);
    expect(shown()).toEqual(ids);
    // One change for the load and one for each page, the empty page of the 50 messages included. A
    // doubled request that went through would raise seq further.
    expect(state().change).toEqual({ kind: "prepend", seq: sizes.length });
  });

  it("keeps the rows when a page fails, and shows an error when the load does", async () => {
    const { items, source, state, repository, db } = await openTimeline(60);
    await items.load(source);
    repository.getItemsBefore = repository.getLatestItems = () => Promise.reject(new Error("disk"));
    await items.loadOlder();
    expect(state()).toMatchObject({ olderError: true, loadingOlder: false, rows: { length: 50 } });
    await items.retry();
    expect(state()).toMatchObject({ status: "error", rows: [] });
    Object.assign(repository, db.timeline);
    await items.retry();
    expect(state()).toMatchObject({ status: "content", olderError: false });
  });

  it("drops an overtaken load, and a page of the rows that a load has replaced", async () => {
    const { items, source, state, shown, ids, holdNext } = await openTimeline(160);
    const releaseWindow = holdNext("getItemWindow");
    // The window's answer is held until the newest page has loaded. It then belongs to an older
    // load and must not bring its focus into the state.
    const overtaken = items.load({ ...source, targetMessageId: ids[80] });
    await items.load(source);
    releaseWindow();
    await overtaken;
    expect(state().focusedMessageId).toBeNull();

    const releasePage = holdNext("getItemsBefore");
    // The load comes first, so the page request already counts as part of it, and only the
    // replaced rows can show that the page is outdated. Merging it would put messages 60 to 109
    // after 0 to 25 and leave a gap between them.
    const [load, page] = [items.load({ ...source, targetMessageId: ids[0] }), items.loadOlder()];
    await load;
    releasePage();
    await page;
    expect(shown()).toEqual(ids.slice(0, 26));
  });
});

describe("a target", () => {
  it("stands in the middle of 51 rows, and new messages wait for their page", async () => {
    const { items, source, state, shown, ids, send, deliver } = await openTimeline(100);
    await items.load({ ...source, targetMessageId: ids[50] });
    expect(shown()).toEqual(ids.slice(25, 76));
    expect(state()).toMatchObject({
      focusedMessageId: ids[50],
      focusedIsTarget: true,
      hasOlder: true,
      hasNewer: true,
    });
    // Rows 76 to 99 aren't loaded yet, so showing the new message now would put it right after row
    // 75. The next page brings those 24 and this one, and being shorter than 50 it clears
    // hasNewer.
    const late = await send("late");
    await deliver();
    expect(shown()).toHaveLength(51);
    await items.loadNewer();
    expect(shown()).toEqual([...ids.slice(25), late.id]);
    expect(state()).toMatchObject({ hasNewer: false, change: { kind: "newer" } });
  });

  it("that can't be shown gives the newest page and the reason", async () => {
    const { items, source, state, db, send, remove } = await openTimeline(2);
    const deleted = await send("gone");
    await remove(deleted);
    const other = await db.conversations.createConversation({ title: "Other" });
    // Written straight to the other conversation: a target counts as moved because of where it is
    // found, whatever its history.
    const moved = await send("elsewhere", { conversationId: other.id });
    for (const [targetMessageId, targetUnavailable] of [
      [deleted.id, { reason: "deleted" }],
      ["nothing", { reason: "not_found" }],
      [moved.id, { reason: "moved", conversationId: other.id, messageId: moved.id }],
    ] as const) {
      await items.load({ ...source, targetMessageId });
      expect(state()).toMatchObject({ targetUnavailable, focusedMessageId: null, rows: { length: 2 } });
    }
  });
});

describe("changes", () => {
  it("patches the rows, names each change, and leaves untouched rows as they are", async () => {
    const { items, source, state, send, reply, carryOn, remove, deliver } = await openTimeline(0);
    const afterEvents = async () => {
      await deliver();
      return [state().status, state().change.kind, ...state().rows.map((row) => `${row.kind} ${row.text}`)];
    };
    await items.load(source);
    expect(await afterEvents()).toEqual(["empty", "initial"]);
    const [a, b] = [await send("a"), await send("b")];
    expect(await afterEvents()).toEqual(["content", "append", "thought a", "thought b"]);
    const untouched = state().rows[1];
    await reply(a);
    expect(await afterEvents()).toEqual(["content", "update", "reply-cluster a", "thought b"]);
    // Builds all rows again from a fresh read. The row of b hasn't changed, so the state must keep
    // the very same object for it.
    await items.refreshLoadedWindow();
    expect(state().rows[1]).toBe(untouched);
    await remove(b);
    expect(await afterEvents()).toEqual(["content", "delete", "reply-cluster a"]);
    // The continuation takes over the row of a: the old row goes, a new one comes at the end, and
    // the change is named after the addition.
    await carryOn(a, "c");
    expect(await afterEvents()).toEqual(["content", "append", "continue-card c"]);
  });

  it("changes once for all that happened together", async () => {
    const { items, source, state, shown, ids, db, conversationId, events, send } = await openTimeline(40);
    const { id: destinationConversationId } = await db.conversations.createConversation({ title: "Other" });
    await items.load(source);
    events.length = 0;
    const { origin } = await db.moveMessages({ messageIds: ids.slice(10), destinationConversationId });
    const written = await send("written meanwhile");
    // All handlers start before the first read answers, so the count of open reads falls to zero
    // only once. Thirty removed rows and one new row become a single change, the second after the
    // load.
    await Promise.all(events.splice(0).map(items.handleEvent));
    expect(state().change).toEqual({ kind: "append", seq: 2 });
    expect(shown()).toEqual([...ids.slice(0, 10), written.id]);
    await db.undoMove(origin);
    await db.deleteMessages({ conversationId, messageIds: [written.id] });
    await Promise.all(events.splice(0).map(items.handleEvent));
    expect(state().change.seq).toBe(3);
    expect(shown()).toEqual(ids);
  });

  it("loads anew when the last loaded row goes while older ones exist", async () => {
    // A page of 50 and two older messages. Removing the 50 one by one empties the rows, and only a
    // new load can bring up the two.
    const { items, source, shown, ids, remove, deliver, events } = await openTimeline(52);
    await items.load(source);
    events.length = 0;
    for (const id of ids.slice(2)) await remove({ id });
    await deliver();
    expect(shown()).toEqual(ids.slice(0, 2));
  });

  it("loads anew when all loaded rows go together, a combined one among them", async () => {
    const { items, source, state, shown, ids, db, conversationId, events, send } = await openTimeline(4);
    const sourceMessageIds = ids.slice(0, 2);
    await db.mergeMessages({ conversationId, sourceMessageIds, text: "both", mode: "keep" });
    for (let n = 0; n < 40; n++) await send("later");
    // With 40 messages after the target, the window's 25 newer places are filled and more remain
    // outside it.
    await items.load({ ...source, targetMessageId: ids[3] });
    expect(state().hasNewer).toBe(true);
    events.length = 0;
    // With no row left, a refresh has no place to read from and returns without a read while newer
    // rows exist, so the check for drained rows has to start the load. That load still asks for
    // the deleted target and falls back to the newest page.
    await db.deleteMessages({ conversationId, messageIds: shown() });
    await Promise.all(events.splice(0).map(items.handleEvent));
    expect(shown().length).toBeGreaterThan(0);
  });

  it.each([
    ["at once", ["getItemsAffectedBy"], ["a", "b"], ["a", "b", "c"]],
    ["with the next change", ["getItemsAffectedBy", "getItemsAfter"], ["a"], ["a", "b", "c"]],
  ] as const)("makes up for a failed read %s", async (_when, failing, afterFailure, afterNext) => {
    const { items, source, state, send, deliver, repository, db } = await openTimeline(0);
    const texts = async (text: string) => {
      await send(text);
      await deliver();
      return state().rows.map((row) => row.text);
    };
    await items.load(source);
    // A first row must be shown before the reads fail: with no rows a refresh would load the
    // newest page instead of calling getItemsAfter.
    await texts("a");
    for (const name of failing)
      Object.assign(repository, { [name]: () => Promise.reject(new Error("disk")) });
    expect(await texts("b")).toEqual(afterFailure);
    // If only getItemsAffectedBy failed, the refresh has already brought b. If the refresh failed
    // too, the timeline remembers that it is outdated, and the event of c leads to a full refresh
    // that brings both.
    Object.assign(repository, db.timeline);
    expect(await texts("c")).toEqual(afterNext);
  });

  it("loses nothing when the last page arrives during a refresh", async () => {
    const { items, source, state, shown, ids, holdNext } = await openTimeline(70);
    await items.load(source);
    // The held answer covers the 50 rows loaded so far, while loadOlder adds the first 20.
    // Applying it would drop those 20 with hasOlder already false, so they could not be paged in
    // again; the refresh has to read once more.
    const release = holdNext("getItemsAfter");
    const refresh = items.refreshLoadedWindow();
    await items.loadOlder();
    release();
    await refresh;
    expect(state().hasOlder).toBe(false);
    expect(shown()).toEqual(ids);
  });

  it("starts from the cached page, which the first load leaves alone", async () => {
    const { source, db, conversationId, send } = await openTimeline(3);
    await loadLatestItems(db.events, db.timeline, conversationId, 50);
    const cached = { ...source, events: db.events };
    const items = createTimelineItems(cached);
    const first = items.store.getSnapshot();
    expect(first.rows).toHaveLength(3);
    await items.load(cached);
    // The load gets the same list from the cache that the store started with, so it leaves the
    // state untouched, down to the object.
    expect(items.store.getSnapshot()).toBe(first);
    await send("more");
    expect(peekLatestItems(conversationId, 50)).toBeUndefined();
  });
});

it("still ends with the newest message when a deletion sets free more than a page of replies", async () => {
  const { items, source, send, reply, remove, takeEvents, deliver, shown } = await openTimeline(0);
  const origin = await send("origin");
  // The 60 replies show inside the row of origin, so only 2 rows are loaded. Removing origin gives
  // each reply its own row, 61 in all, but a refresh asks for 2 plus 50. Such a full answer would
  // end before the newest message, so it is read again with room for 200.
  for (let n = 0; n < 60; n++) await reply(origin);
  const newest = await send("newest");
  await items.load(source);
  takeEvents();
  await remove(origin);
  await deliver();
  expect([shown().length, shown().at(-1)]).toEqual([61, newest.id]);
});
