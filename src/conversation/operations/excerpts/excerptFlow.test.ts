/*
 * Checks how a selection becomes a pick, how long a lost pick is remembered, and what the flow
 * does to copy, mark and derive. `setUp` sends "one two three" to a test composer and opens it for
 * selection, with the database's own excerpt functions as inputs. Copying and marking finish
 * later, so the tests poll the state or wait for an alert before they go on.
 */
import { expect, test, vi } from "vitest";
import { currentBanners } from "@/design/banner/banners";
import { fakeClipboard } from "@/platform/fakes/clipboard";
import { marksOf } from "@/testing/marks";
import { answerShownAlert, openTestComposer } from "@/testing/messageOperations";
import { createExcerptFlow } from "./excerptFlow";
import { createPickMemory, pickFromSelection } from "./excerptPick";

vi.mock("@/platform/announce", () => import("@/platform/fakes/announce"));
vi.mock("@/platform/input/clipboard", () => import("@/platform/fakes/clipboard"));

/**
 * The offsets 3 to 7 of "one two three" include the space before the word, and the excerpt keeps
 * it.
 */
const TWO = { start: 3, end: 7, excerpt: " two" };

async function setUp() {
  const notebook = await openTestComposer();
  const { deriveExcerpt, markExcerpt } = notebook.db;
  const onOpenConversation = vi.fn();
  const { state, commands } = createExcerptFlow(() => ({ deriveExcerpt, markExcerpt, onOpenConversation }));
  const message = await notebook.view(notebook.send("one two three"));
  commands.openSelection(message);
  return { ...notebook, ...commands, read: state.getSnapshot, message, onOpenConversation };
}

// A backward selection gives the same pick as a forward one. From 3 to 4 there is only a space and
// from 2 to 2 nothing, so both give null.
test.for([
  [3, 7, TWO],
  [7, 3, TWO],
  [3, 4, null],
  [2, 2, null],
] as const)("the pick from %i to %i", ([start, end, pick]) => {
  expect(pickFromSelection("one two three", { start, end })).toEqual(pick);
});

test("a pick outlives the loss of the selection by less than 700 ms", () => {
  let now = 0;
  const picks = createPickMemory(() => now);
  picks.follow(TWO);
  now = 5000;
  picks.follow(null);
  now = 5699;
  // A repeated loss must not restart the time. Counted from 5000, 699 ms have passed here and the
  // pick still stands; at 5700 it is gone. A restart would have kept it until 6399.
  picks.follow(null);
  expect(picks.current()).toBe(TWO);
  now = 5700;
  expect(picks.current()).toBeNull();
});

test("only copies that worked count; deriving hands their confirmation to a banner", async () => {
  const { run, read } = await setUp();
  fakeClipboard.denied = true;
  run("copy", TWO);
  await answerShownAlert();
  fakeClipboard.denied = false;
  run("copy", TWO);
  run("copy", TWO);
  // Three copies were run, but the denied one doesn't count.
  await expect.poll(() => read().copied).toBe(2);
  expect(fakeClipboard.text).toBe(" two");
  run("derive", TWO);
  // Read without polling, because deriving changes the state within `run`.
  expect(read()).toMatchObject({ selecting: null, copied: 0 });
  expect(currentBanners.getSnapshot()).toMatchObject([{ banner: { text: "Copied" } }]);
});

test("marking toggles the highlight of its own source only, and not during an edit", async () => {
  const { run, read, openSelection, message, view, session } = await setUp();
  run("mark", TWO);
  await expect.poll(() => read().selecting?.marks).toEqual(marksOf("highlight 3-7"));

  const other = { id: "other", text: "one two three", marks: marksOf("highlight 0-13") };
  run("mark", TWO);
  // The other text opens before the answer to the second mark has arrived. The message must lose
  // its highlight in the database, while the open text stays the very same object.
  openSelection(other);
  await expect.poll(async () => (await view(message)).marks ?? []).toEqual([]);
  expect(read().selecting).toBe(other);

  openSelection(message);
  session.beginEdit(message);
  // The edit has to be stored before the mark is tried, or the refusal would depend on timing.
  await session.flush();
  run("mark", TWO);
  expect(await answerShownAlert()).toBe("This message is being edited. Save or cancel the edit first.");
});

test("a derivation runs once, stays open when the message has changed, and opens its conversation", async () => {
  const { db, run, read, confirmDerive, message, onOpenConversation } = await setUp();
  run("derive", TWO);
  // Offsets 3 to 7 now hold "ther" instead of " two", so the pick is stale.
  await db.editMessage({ messageId: message.id, text: "another text" });
  confirmDerive("Title");
  expect(await answerShownAlert()).toBe("This message changed. Select the text again.");
  // No longer busy, so the same derivation can be confirmed again below.
  expect(read().deriving?.busy).toBe(false);

  await db.editMessage({ messageId: message.id, text: message.text });
  confirmDerive("   ");
  // Ignored, since the call before has already made the derivation busy. The null title at the end
  // shows that the blank one went through.
  confirmDerive("again");
  await expect.poll(() => read().deriving).toBeNull();
  expect(onOpenConversation).toHaveBeenCalledOnce();
  expect(await db.conversations.getConversation(onOpenConversation.mock.lastCall?.[0])).toMatchObject({
    title: null,
  });
});
