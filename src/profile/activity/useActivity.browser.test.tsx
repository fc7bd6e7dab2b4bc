/*
 * Runs the hook against a database twice in one render, once for everything and once for a single
 * conversation, to compare what each reads and how both follow new messages.
 */
import { expect, test } from "vitest";
import { renderHook } from "vitest-browser-react";
import { openRemoteDatabase } from "@/testing/remoteDatabase";
import { WithDatabase } from "@/testing/WithDatabase";
import { useActivity } from "./useActivity";

test("it follows what is written, in the whole notebook or in one conversation", async () => {
  const { db } = await openRemoteDatabase();
  const { id } = await db.conversations.createConversation({});
  const other = await db.conversations.createConversation({});
  await db.sendMessage({ conversationId: other.id, text: "Elsewhere" });
  const { result } = await renderHook(() => ({ all: useActivity(true), one: useActivity(true, id) }), {
    wrapper: ({ children }) => <WithDatabase db={db}>{children}</WithDatabase>,
  });
  // Undefined until the first read is done, so the checks poll.
  const totals = () =>
    Object.values(result.current).map(({ counts }) => counts?.reduce((sum, day) => sum + day.created, 0));
  await expect.poll(totals).toEqual([1, 0]);
  // The hook reloads a moment after the event, not within the send.
  await db.sendMessage({ conversationId: id, text: "Here" });
  await expect.poll(totals).toEqual([2, 1]);

  for (const { select, today } of Object.values(result.current)) select(today);
  // Waiting for this summary first gives the other hook's missing one a meaning: it was not asked
  // for, rather than late.
  await expect.poll(() => result.current.all.summary).not.toBeNull();
  expect(result.current.one).toMatchObject({ monthCounts: undefined, summary: null, summaryStatus: "idle" });
});
