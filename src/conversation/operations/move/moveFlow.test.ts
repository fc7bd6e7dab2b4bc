/*
 * Runs the move flow on a test conversation's database and checks what comes of it: the picker's
 * status, the banner, the alert and the messages in the destination. A test opens the picker with
 * a request, then chooses the destination, as the flow ignores a choice without a picker. Banners
 * and alerts are kept outside the flow, so they are read from their own stores.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { closeBanners, currentBanners } from "@/design/banner/banners";
import { currentAlert } from "@/platform/alert";
import type { ConversationRowVM } from "@/repositories/client";
import { openTestConversation } from "@/testing/conversation";
import { answerShownAlert } from "@/testing/messageOperations";
import { createMoveFlow } from "./moveFlow";

beforeEach(closeBanners);
const banner = () => currentBanners.getSnapshot().at(-1)?.banner;

async function setUp() {
  const notebook = await openTestConversation();
  // A shallow copy, so that a spy on `moveMessages` replaces the command for this flow and leaves
  // the notebook's own object as it was.
  const db = { ...notebook.db };
  const { id } = await db.conversations.createConversation();
  const onMoved = vi.fn();
  const flow = createMoveFlow(db, onMoved);
  return {
    ...notebook,
    db,
    flow,
    onMoved,
    status: () => flow.state.getSnapshot()?.status,
    choose: () => flow.chooseDestination({ id, title: null } as ConversationRowVM),
    arrived: async () => (await db.messages.getLatestMessages(id, 200)).length,
  };
}

test("a selection moves once with its group, the deleted aside, and Undo puts all of it back in its place", async () => {
  const { db, conversationId, flow, send, reply, choose, arrived, onMoved } = await setUp();
  const root = await send("root");
  const [answer, gone] = [await reply(root), await reply(root)];
  const alone = await send("alone");
  await send("stays");
  await db.deleteMessage({ messageId: gone.id });
  const timeline = async () =>
    (await db.messages.getLatestMessages(conversationId, 9)).map(({ id, createdAt }) => [id, createdAt]);
  const before = await timeline();

  await flow.requestMoveMany(() => [root.id, answer.id, alone.id]);
  // The first call sets the status to "moving" before it waits for anything, so the second one
  // returns at once and `onMoved` runs once.
  await Promise.all([choose(), choose()]);
  expect([await arrived(), banner()?.text]).toEqual([3, "3 messages moved to “Untitled”"]);
  expect(onMoved).toHaveBeenCalledOnce();
  await banner()?.undo?.onPress();
  expect([await arrived(), banner()?.text]).toEqual([0, "Move undone"]);
  expect(await timeline()).toEqual(before);
});

test("a group of 100 moves; one of 101 is refused, also when it grew after the check", async () => {
  const { flow, send, reply, choose, arrived, status } = await setUp();
  const root = await send("root");
  for (let count = 1; count < 100; count++) await reply(root);
  await flow.requestMove(root.id);
  expect(status()).toEqual({ kind: "choosing", together: 99 });
  await choose();
  expect(await arrived()).toBe(100);
  await banner()?.undo?.onPress();

  await flow.requestMove(root.id);
  // This reply is number 101 and comes after the check, so only the move itself can refuse the
  // group. Nothing has moved by then, and the refusal appears in the picker.
  await reply(root);
  await choose();
  expect(status()).toEqual({
    kind: "ineligible",
    message: expect.stringMatching(/^It’s linked to too many/),
  });
  // `requestMoveMany` does nothing while a picker is open, so this one has to go first.
  flow.dismissPicker();
  await flow.requestMoveMany(() => [root.id]);
  expect([await answerShownAlert(), status()]).toEqual(["Can’t move this message", undefined]);
});

test("a failure keeps the picker while nothing has moved; a message refused later stays alone, with the reason", async () => {
  const { db, flow, send, choose, arrived, status } = await setUp();
  const [moves, goes] = [await send("moves"), await send("goes")];
  await flow.requestMoveMany(() => [moves.id, goes.id]);
  vi.spyOn(db, "moveMessages").mockRejectedValueOnce(new Error("disk"));
  await choose();
  expect(status()).toEqual({ kind: "error", message: "Couldn’t move the message. Nothing was changed." });

  // The check has already passed for both. The move takes the first message, and asking again for
  // the one left over brings the reason.
  await db.deleteMessage({ messageId: goes.id });
  await choose();
  expect(currentAlert.getSnapshot()?.message).toBe("This message is no longer available.");
  expect(await answerShownAlert()).toBe("Can’t move this message");
  expect([await arrived(), banner()?.text]).toEqual([1, "Moved to “Untitled”"]);
});
