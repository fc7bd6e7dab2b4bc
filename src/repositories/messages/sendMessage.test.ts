/*
 * Exercises sending from the call to what is stored, announced and used up. The tests each open a
 * conversation of their own, so no state passes between them. takeEvents hands over what has
 * gathered since its last call, so a bare call clears the events of the setup before the step
 * under test. Accepted sends are checked by the stored message, the order of the list and the
 * drafts left, refused ones by comparing whole snapshots.
 */
import { expect, test } from "vitest";
import { openTestConversation } from "@/testing/conversation";
import type { SendMessageInput } from "./types";

test("stores the trimmed text with its marks and attachments, and uses up the compose draft", async () => {
  const { db, conversationId, send, register, indexed, takeEvents } = await openTestConversation();
  const { id: assetId } = await register("image");
  await db.drafts.upsertDraft({ conversationId, text: "  big" });
  takeEvents();
  // The marks count from the untrimmed text: 2 to 5 covers "big" after two spaces. Trimming takes
  // those two characters off the front, so the stored mark runs from 0 to 3.
  const sent = await send("  big day ", {
    marks: [{ start: 2, end: 5, type: "bold" }],
    assetIds: [assetId],
    assetCaptions: { [assetId]: " Sun " },
  });
  expect(sent).toMatchObject({
    text: "big day",
    authorId: db.localUserId,
    marks: [{ start: 0, end: 3, type: "bold" }],
    assets: [{ id: assetId, caption: "Sun" }],
  });
  expect(takeEvents()).toEqual(["message.created", "draft.updated"]);
  expect(await db.drafts.getDraft(conversationId)).toBeNull();
  expect(await indexed("message_text")).toEqual(["big day"]);
  expect(await db.conversations.getConversation(conversationId)).toMatchObject({
    lastActivityAt: sent.createdAt,
  });
});

test("once the clock has been set back, what is sent still stands last, and the home shows it", async () => {
  const { db, conversationId, clock, send, reply } = await openTestConversation();
  const first = await send("first");
  // With the clock an hour behind, the bare time would sort "second" before "first". timeAtEnd
  // answers the newest credible time plus one millisecond instead, which keeps the order of
  // writing.
  clock.advance(-3_600_000);
  await send("second");
  const answer = await reply(first, "third");
  await db.mergeMessages({
    conversationId,
    sourceMessageIds: [first.id, answer.id],
    text: "fourth",
    mode: "keep",
  });
  const texts = (await db.messages.getLatestMessages(conversationId, 9)).map(({ text }) => text);
  expect(texts).toEqual(["first", "second", "third", "fourth"]);
  expect(await db.conversationList.listConversations()).toMatchObject([{ preview: "fourth" }]);
});

const HOUR = 3_600_000;
const YEAR = 365 * 24 * HOUR;

// The lead decides whether "early" counts as credible once the clock is put right. 8760 hours is
// beyond the one-day allowance, so "1" and "2" take the true time and "early" stays behind them in
// the list, yet the home still previews "2". Five hours is within it, so both follow "early" at
// hour 5. In the last case the clock reads 0, which is below clock.earliest, so no stored time is
// ruled out and both are stamped just after "early".
test.each([
  ["a year ahead keeps its wrong time to itself", YEAR, ["1 at 0", "2 at 0", "early at 8760"], "2"],
  ["hours ahead stays before what follows", 5 * HOUR, ["early at 5", "1 at 5", "2 at 5"], "2"],
  [
    "right stays before what a clock from before the build stamps",
    0,
    ["early at 0", "1 at 0", "2 at 0"],
    "2",
  ],
])("a message written while the clock was %s", async (_, lead, expected, preview) => {
  const { db, conversationId, clock, send } = await openTestConversation();
  const start = clock.now();
  // Without this bound a reading of 0 would pass for a plausible time, and "early" would be judged
  // as lying far ahead.
  clock.earliest = start;
  clock.advance(lead);
  await send("early");
  clock.set(lead === 0 ? 0 : start);
  for (const text of ["1", "2"]) await send(text);
  const messages = await db.messages.getLatestMessages(conversationId, 9);
  const hours = (time: number) => Math.floor((time - start) / HOUR);
  expect(messages.map(({ text, createdAt }) => `${text} at ${hours(createdAt)}`)).toEqual(expected);
  expect(await db.conversationList.listConversations()).toMatchObject([{ preview }]);
});

test("accepts the longest text, and attachments without any", async () => {
  const { db, send, register, indexed } = await openTestConversation();
  // A blank text is accepted because there is an attachment. Its mark is dropped, since after
  // trimming there is nothing left for it to cover.
  const bare = await send(" ", {
    assetIds: [(await register("file")).id],
    marks: [{ start: 0, end: 1, type: "bold" }],
  });
  expect(bare.text).toBe("");
  expect(bare).not.toHaveProperty("marks");
  expect(await indexed("message_text")).toEqual([]);
  // The length is measured after trimming, so the two outer spaces don't push the 10,000
  // characters over the limit.
  const longest = await send(` ${"a".repeat(10_000)} `);
  expect(await db.messages.getMessage(longest.id)).toStrictEqual(longest);
});

type Known = Record<"live" | "deleted" | "foreign" | "archived" | "asset", string>;

// Each row gives the expected error's name and the part of the input that provokes it. The two
// rows with an archived conversation show the order of the checks: a target from elsewhere is
// refused first, while one that belongs there gets past that check and the conversation itself is
// refused. The missing asset fails after the message row has been written, so that row needs the
// rollback.
test.each<[string, (known: Known) => Partial<SendMessageInput>]>([
  ["EmptyMessageError", () => ({ text: " \n" })],
  ["MessageTooLongError", () => ({ text: "a".repeat(10_001) })],
  [
    "ConflictingRelationContextError",
    ({ live }) => ({ replyToMessageId: live, continueFromMessageId: live }),
  ],
  ["ConflictingRelationContextError", ({ live }) => ({ draft: { kind: "focus", originMessageId: live } })],
  [
    "ConflictingRelationContextError",
    ({ live }) => ({ replyToMessageId: live, draft: { kind: "continue-focus", targetMessageId: live } }),
  ],
  ["ReplyTargetUnavailableError", ({ deleted }) => ({ replyToMessageId: deleted })],
  ["ContinuationTargetUnavailableError", ({ foreign }) => ({ continueFromMessageId: foreign })],
  [
    "ReplyTargetUnavailableError",
    ({ archived, live }) => ({ conversationId: archived, replyToMessageId: live }),
  ],
  [
    "ConversationNotFoundError",
    ({ archived, foreign }) => ({ conversationId: archived, replyToMessageId: foreign }),
  ],
  ["AssetNotFoundError", ({ asset, live }) => ({ assetIds: [asset, "missing"], replyToMessageId: live })],
])("a send refused with %s leaves nothing behind (case %#)", async (name, inputOf) => {
  const { db, conversationId, send, remove, register, takeEvents } = await openTestConversation();
  const archived = (await db.conversations.createConversation({})).id;
  const known = {
    archived,
    live: (await send("live")).id,
    deleted: (await remove(await send("deleted"))).id,
    foreign: (await send("foreign", { conversationId: archived })).id,
    asset: (await register("image")).id,
  };
  // Archiving has to wait until "foreign" has been sent there, because an archived conversation
  // takes no new messages.
  await db.conversations.archiveConversation(archived);
  await db.drafts.upsertDraft({ conversationId, text: "unsent" });
  const before = await db.portable.exportSnapshot();
  takeEvents();

  // The row's fields are spread last, so they can replace the valid conversation and text given
  // before them.
  await expect(db.sendMessage({ conversationId, text: "new", ...inputOf(known) })).rejects.toMatchObject({
    name,
  });
  expect(await db.portable.exportSnapshot()).toEqual(before);
  expect(takeEvents()).toEqual([]);
});

test("a send that names another draft keeps the compose draft and takes only its own, silently", async () => {
  const { db, conversationId, send, takeEvents } = await openTestConversation();
  const { id } = await send("origin");
  await db.drafts.upsertDraft({ conversationId, text: "unsent" });
  // Both drafts hang on the same message and differ only in kind, so a send that removed by
  // message alone would take the two together.
  for (const kind of ["reply", "continue"] as const) {
    await db.focusDrafts.upsertFocusDraft({ conversationId, originMessageId: id, kind, text: kind });
  }
  const kindsLeft = async () =>
    (await db.focusDrafts.listFocusDrafts(conversationId)).map((draft) => draft.kind);
  takeEvents();

  // Kind "none" leaves even the matching reply draft, although this send replies to the same
  // message.
  await send("quick", { replyToMessageId: id, draft: { kind: "none" } });
  expect(await kindsLeft()).toEqual(["reply", "continue"]);
  await send("answer", { replyToMessageId: id, draft: { kind: "focus", originMessageId: id } });
  expect(await kindsLeft()).toEqual(["continue"]);
  await send("further", {
    continueFromMessageId: id,
    draft: { kind: "continue-focus", targetMessageId: id },
  });
  expect(await kindsLeft()).toEqual([]);
  // Three sends give three events and nothing for the drafts. Using up a compose draft, by
  // contrast, is announced as draft.updated.
  expect(takeEvents()).toEqual(Array(3).fill("message.created"));
  expect(await db.drafts.getDraft(conversationId)).toMatchObject({ text: "unsent" });
});
