/*
 * Tests the loader of a message and its replies without a view, against a test database whose
 * reply query is wrapped in a spy. `setUp` sends the replies, does the first load and clears the
 * spy, so call counts begin after that load. Events don't reach the loader by themselves: a test
 * changes something, calls `deliver` and then reads the snapshot.
 */
import { expect, test, vi } from "vitest";
import { openTestConversation } from "@/testing/conversation";
import { createRelationFocus, type ReadyRelationFocus } from "./relationFocus";

async function setUp(replyCount: number) {
  const notebook = await openTestConversation();
  const { db, conversationId } = notebook;
  const origin = await notebook.send("origin");
  for (let number = 1; number <= replyCount; number += 1) await notebook.reply(origin, `reply ${number}`);
  const getReplyFocus = vi.fn(db.relations.getReplyFocus);
  const { localUserId } = db;
  const source = { relations: { getReplyFocus }, conversationId, originMessageId: origin.id, localUserId };
  const focus = createRelationFocus(() => source);
  await focus.load();
  getReplyFocus.mockClear();
  notebook.takeEvents();
  return {
    ...notebook,
    focus,
    origin,
    getReplyFocus,
    // The cast spares the tests a check of the status; in another state the reply fields are
    // undefined.
    read: () => focus.state.getSnapshot() as ReadyRelationFocus,
    // `splice` empties the list, so an event is delivered once. The handlers start together, and
    // reads may supersede one another as they would in use.
    deliver: () => Promise.all(notebook.events.splice(0).map(focus.onEvent)),
  };
}

test("120 replies load as 50, 100 and 120", async () => {
  const { focus, read, getReplyFocus } = await setUp(120);
  expect(read().replies).toHaveLength(50);
  // The second call finds `loadingMore` already set and returns, hence one read for both.
  await Promise.all([focus.loadMore(), focus.loadMore()]);
  expect([read().replies.length, getReplyFocus.mock.calls.length]).toEqual([100, 1]);
  await focus.loadMore();
  expect([read().replies.length, read().nextCursor]).toEqual([120, null]);
});

test("a new reply is shown however many lie between, and what is loaded stays", async () => {
  // Of 230 replies 50 are loaded, and pages of 50 are read after them until the cursor is null,
  // which makes 231.
  const { db, read, reply, origin, deliver, getReplyFocus } = await setUp(230);
  const before = read().replies;
  const newest = await reply(origin, "newest");
  await deliver();
  expect(read()).toMatchObject({ replyCount: 231, replies: { length: 231 } });
  expect(read().replies.at(-1)?.id).toBe(newest.id);
  // Compared by identity: the loaded rows must be the same objects, not equal copies.
  expect(
    read()
      .replies.slice(0, 50)
      .every((row, index) => row === before[index]),
  ).toBe(true);

  getReplyFocus.mockClear();
  await reply(origin, "another");
  await deliver();
  // With everything loaded, one page after the last reply holds the new one.
  expect([read().replies.length, getReplyFocus.mock.calls.length]).toEqual([232, 1]);

  // This reply has index 230, beyond the 200 that a refresh reads at first, so its change shows
  // that the refresh reads on.
  await db.editMessage({ messageId: newest.id, text: "changed" });
  await deliver();
  expect(read().replies[230]?.text).toBe("changed");
});

test("a failed page is silent, a refresh brings a page along, and a failed refresh is an error until retried", async () => {
  const { focus, read, getReplyFocus } = await setUp(51);
  getReplyFocus.mockRejectedValueOnce(new Error("disk"));
  await focus.loadMore();
  expect(read()).toMatchObject({ status: "ready", loadingMore: false });
  // The refresh supersedes the page just asked for, so it asks for 50 + 50 itself and gets all 51.
  await Promise.all([focus.loadMore(), focus.refresh()]);
  expect([read().replies.length, read().loadingMore]).toEqual([51, false]);

  getReplyFocus.mockRejectedValueOnce(new Error("disk"));
  await focus.refresh();
  expect(read().status).toBe("error");
  await focus.refresh();
  expect(read().status).toBe("ready");
});

test("only changes in its conversation cause a read", async () => {
  const { db, focus, read, deliver, getReplyFocus } = await setUp(1);
  await focus.onEvent({ type: "message.created", conversationId: "elsewhere", messageId: "m" });
  expect(getReplyFocus).not.toHaveBeenCalled();

  await db.editMessage({ messageId: read().replies[0]?.id ?? "", text: "changed" });
  await deliver();
  expect(read().replies[0]?.text).toBe("changed");
});

test("a deleted origin keeps its replies; one that has moved away is gone", async () => {
  const deleted = await setUp(1);
  await deleted.remove(deleted.origin);
  await deleted.deliver();
  // The page still belongs to this conversation, so the state stays ready with a null origin.
  expect(deleted.read()).toMatchObject({ origin: null, replies: [{ text: "reply 1" }] });

  const { db, origin, deliver, read } = await setUp(0);
  const { id: destinationConversationId } = await db.conversations.createConversation({ title: "Other" });
  await db.moveMessage({ messageId: origin.id, destinationConversationId });
  await deliver();
  // The origin still exists, but its page names the other conversation, and that alone makes it
  // gone.
  expect(read().status).toBe("gone");
});
