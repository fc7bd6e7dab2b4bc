/*
 * Runs useFollowing over a test database with a stub for the timeline, and follows one sent
 * message through an edit and a deletion.
 */
import { expect, test, vi } from "vitest";
import { renderHook } from "vitest-browser-react";
import { openTestConversation } from "@/testing/conversation";
import { WithDatabase } from "@/testing/WithDatabase";
import type { TimelineFollowHandle } from "../../timeline/timelineProps";
import { useFollowing } from "./useFollowing";

test("the way to a sent message names it as it is by now, and goes with it", async () => {
  const { db, conversationId, send } = await openTestConversation();
  // Neither in view nor at the edge, and not following: followSent then keeps the message as an
  // offer instead of navigating to it.
  const timeline = { placeOf: () => "elsewhere", isFollowingLatest: () => false };
  const ref = { current: timeline as Partial<TimelineFollowHandle> as TimelineFollowHandle };
  const { result } = await renderHook(() => useFollowing(conversationId, ref, vi.fn()), {
    wrapper: ({ children }) => <WithDatabase db={db}>{children}</WithDatabase>,
  });
  const message = await send("sent");
  result.current.followSent(message);
  await expect.poll(() => result.current.sentWhileReading).toMatchObject({ text: "sent" });
  // The hook still holds the message as it was sent, so the new text can only come from reading it
  // again.
  await db.editMessage({ messageId: message.id, text: "changed" });
  await expect.poll(() => result.current.sentWhileReading).toMatchObject({ text: "changed" });
  await db.deleteMessage({ messageId: message.id });
  // A deleted message is read as null, which withdraws the offer.
  await expect.poll(() => result.current.sentWhileReading).toBeNull();
});
