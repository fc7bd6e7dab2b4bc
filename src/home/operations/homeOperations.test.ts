/*
 * Runs the home's operations against a test database and a real list, and checks rows, alerts,
 * banners and announcements afterwards. Each test opens its own home through `openHome`. Several
 * start operations without awaiting them, because what is tested is how they overlap: which are
 * dropped, which wait and which go on side by side.
 */
import { expect, test, vi } from "vitest";
import { currentBanners } from "@/design/banner/banners";
import { answerAlert, currentAlert } from "@/platform/alert";
import { fakeAnnounce } from "@/platform/fakes/announce";
import { type ConversationRowVM, type DatabaseClient, restoreTrashed } from "@/repositories/client";
import { openTestDatabase } from "@/testing/database";
import { createConversationList } from "../list/conversationList";
import { createHomeOperations } from "./homeOperations";

vi.mock("@/platform/announce", () => import("@/platform/fakes/announce"));

const failure = new Error("disk full");

/** A home that lists "a", "b" and "c", in this order. */
async function openHome() {
  const notebook = await openTestDatabase();
  // The operations keep their progress per database object, so this copy is what both sets below
  // share. A spy on `db` itself replaces the method in the copy.
  const db = { ...notebook.db };
  // Made in reverse with the clock moved on each time, so that "a" is the newest and comes first.
  for (const id of ["c", "b", "a"]) {
    notebook.clock.advance();
    await db.conversations.createConversation({ id, title: id });
  }
  const list = createConversationList(db.conversationList, true);
  await list.reload();
  const rows = () => list.state.getSnapshot().rows;
  return {
    db,
    operations: createHomeOperations(db, list),
    /** Those of the home under another filter. */
    otherOperations: createHomeOperations(db, list),
    row: (id: string) => rows().find((row) => row.id === id) as ConversationRowVM,
    titles: () => rows().map(({ title }) => title),
  };
}

/**
 * Answers the alert it reads, so that a later check doesn't find the same one again.
 */
function takeAlert(): string | undefined {
  const alert = currentAlert.getSnapshot();
  if (alert) answerAlert(alert);
  return alert?.title;
}

test("a pin moves its row at once, and is taken back when it fails; meanwhile only that row refuses", async () => {
  const { db, operations, row, titles } = await openHome();
  vi.spyOn(db.conversations, "pinConversation").mockRejectedValueOnce(failure);
  const pinning = operations.togglePin(row("c"));
  const others = [operations.toggleArchive(row("c")), operations.toggleArchive(row("a"))];
  // Checked before any await: the pin moves "c" to the top synchronously, inside the call of
  // `togglePin`.
  expect(titles()).toEqual(["c", "a", "b"]);
  expect(operations.state.getSnapshot().busyIds).toEqual(["c", "a"]);
  // The first false is the failed pin, the second the archiving of "c", dropped because "c" was
  // held. "a" was free, so its archiving went through.
  expect(await Promise.all([pinning, ...others])).toEqual([false, false, true]);
  expect(takeAlert()).toBe("Couldn’t pin conversation");
  // A failed operation doesn't wait for the reload that takes the pin back, hence the poll.
  await expect.poll(titles).toEqual(["a", "b", "c"]);

  await operations.togglePin(row("b"));
  expect([titles()[0], row("a").archived, row("c").archived]).toEqual(["b", true, false]);
});

test("no confirmed deletion is dropped for what runs already, and Undo brings back the last one only", async () => {
  const { operations, titles } = await openHome();
  const noted = operations.create("", "meanwhile");
  const copied = operations.makeCopy("b");
  const deletions = [
    operations.deleteOne("a"),
    operations.deleteMany(["a", "b"]),
    operations.deleteOne("a"),
    operations.deleteOne("c"),
  ];
  // The first call claims "a", so the second is left with "b" alone and still succeeds. The third
  // finds nothing left to claim and answers false, without an alert.
  expect(await Promise.all(deletions)).toEqual([true, true, false, true]);
  expect(takeAlert()).toBeUndefined();
  expect(currentBanners.getSnapshot()).toHaveLength(1);
  // The one banner left belongs to "c", the last deletion, so "c" is what comes back.
  await currentBanners.getSnapshot()[0]?.banner.undo?.onPress();
  expect(currentBanners.getSnapshot()).toEqual([]);
  expect(fakeAnnounce.texts.at(-1)).toBe("Conversation restored");
  await operations.deleteMany([(await noted) ?? "", (await copied) ?? ""]);
  expect(titles()).toEqual(["c"]);
});

test("deleting what has gone fails as a whole, and several deleted at once get no banner", async () => {
  const { operations, titles } = await openHome();
  const onDone = vi.fn();
  await operations.deleteMany(["a", "gone"], onDone);
  expect(takeAlert()).toBe("Couldn’t delete conversations");
  await operations.deleteMany(["a", "b"], onDone);
  // The failed attempt never reached `onDone`: "gone" made the check fail before anything was
  // trashed, so "a" was still there for the second call.
  expect(onDone).toHaveBeenCalledOnce();
  expect([titles(), currentBanners.getSnapshot()]).toEqual([["c"], []]);
});

// The second column holds the topics of the banners left. "c" is trashed past the operations and
// has no banner; the one for "a" closes on a further deletion or when "a" itself leaves the bin,
// but not when "c" does.
test.each<[string, string[], (db: DatabaseClient) => Promise<unknown>]>([
  ["another is deleted", [], (db) => db.deleteConversations({ conversationIds: ["b"] })],
  ["its own is restored elsewhere", [], (db) => restoreTrashed(db, { conversationIds: ["a"] })],
  ["another is restored", ["trash"], (db) => restoreTrashed(db, { conversationIds: ["c"] })],
])("the offer to undo a deletion, once %s", async (_, topics, change) => {
  const { db, operations } = await openHome();
  await db.deleteConversations({ conversationIds: ["c"] });
  await operations.deleteOne("a");
  await change(db);
  expect(currentBanners.getSnapshot().map(({ banner }) => banner.topic)).toEqual(topics);
});

test("more conversations than one command takes are deleted too, unless one of them has gone", async () => {
  const { db, operations, titles } = await openHome();
  const ids = Array.from({ length: 201 }, (_, index) => `many ${index}`);
  for (const id of ids) await db.conversations.createConversation({ id });
  // "gone" comes last, in a later batch than the first ids. The trash stays empty because every
  // batch is checked before anything is moved.
  await operations.deleteMany([...ids, "gone"]);
  expect(takeAlert()).toBe("Couldn’t delete conversations");
  expect(await db.trash.listTrashedConversations()).toEqual([]);
  expect(await operations.deleteMany(ids)).toBe(true);
  expect(titles()).toEqual(["a", "b", "c"]);
});

test("several copies pass over what another tab deletes; a failure stops the rest, and those before it stay", async () => {
  const { db, operations, titles } = await openHome();
  const onDone = vi.fn();
  const copied = operations.duplicateMany(["a", "b", "c"], onDone);
  // Deleted while the copying is under way. "b" counts as dealt with but not as copied, so
  // `onDone` gets all three ids and the announcement says 2.
  await db.deleteConversations({ conversationIds: ["b"] });
  await copied;
  expect(onDone).toHaveBeenCalledOnce();
  expect(takeAlert()).toBeUndefined();
  expect(fakeAnnounce.texts.at(-1)).toBe("2 conversations duplicated");

  // Taken before the spy replaces it, so that the first copy is really made and only the second
  // fails.
  const { duplicateConversation } = db;
  vi.spyOn(db, "duplicateConversation")
    .mockImplementationOnce(duplicateConversation)
    .mockRejectedValueOnce(failure);
  await operations.duplicateMany(["a", "c", "a"], onDone);
  // The second run ends at "c": only the first "a" is reported, and the last "a" is never tried.
  expect(onDone.mock.calls).toEqual([[["a", "b", "c"]], [["a"]]]);
  expect(takeAlert()).toBe("Couldn’t duplicate the conversation");
  // Two originals, two copies from the first run and one more "a" from the second.
  expect(titles().toSorted()).toEqual(["a", "a", "a", "c", "c"]);
});

test("what is being copied is deleted once all its copies are there", async () => {
  const { operations, otherOperations, titles } = await openHome();
  const copied = operations.duplicateMany(["a", "b", "c"], () => {});
  // The other home shares the progress, so its deletion waits for all copies. The originals of "b"
  // and "c" go, and their copies stay.
  expect(await otherOperations.deleteMany(["b", "c"])).toBe(true);
  await copied;
  expect(titles().toSorted()).toEqual(["a", "a", "b", "c"]);
});

// The asterisks become a mark from 2 up to, but not including, 6, which covers "bold". A blank
// note makes a conversation without a message.
test.each([
  ["a *bold* start", [{ text: "a bold start", marks: [{ start: 2, end: 6 }] }]],
  [" \n", []],
])("a new conversation with the note %j", async (note, messages) => {
  const { db, operations } = await openHome();
  const items = await db.timeline.getLatestItems((await operations.create("New", note)) ?? "", 9);
  expect(items.map(({ message }) => message)).toMatchObject(messages);
});

test("a first note that can't be stored leaves no conversation", async () => {
  const { db, operations } = await openHome();
  expect(await operations.create("New", "a".repeat(20_000))).toBeNull();
  expect(takeAlert()).toBe("Couldn’t create the conversation");
  // Conversation and note go to the database in one call, so a refusal leaves just the three from
  // `openHome`.
  expect(await db.conversationList.listConversations()).toHaveLength(3);
});

test("where a full disk refuses a new conversation, the alert asks for room", async () => {
  const { db, operations } = await openHome();
  vi.spyOn(db, "startConversation").mockRejectedValueOnce(new Error("SQLITE_FULL: sqlite3 result code 13"));
  expect(await operations.create("New", "note")).toBeNull();
  // Read before `takeAlert`, which answers the alert and returns its title alone.
  expect(currentAlert.getSnapshot()?.message).toMatch("Free up some space");
  expect(takeAlert()).toBe("Couldn’t create the conversation");
});
