/*
 * Exercises exporting, restoring, change counting and copy claiming of a notebook through the `db`
 * that `openTestDatabase` gives. Many tests fill a source notebook, some by writing raw rows past
 * the repositories, take a snapshot, and restore it into a second database. They then export again
 * and compare, so a whole snapshot serves as the proof that everything or nothing changed. The
 * claim tests instead feed the ids from earlier claims back in, so their steps depend on the order
 * of the calls.
 */
import { expect, test } from "vitest";
import { LATEST_SCHEMA_VERSION, type PortableSnapshot } from "@/database";
import { DAY_MS } from "@/domain";
import { giveWay } from "@/platform/timers";
import { createCountingIds, openTestDatabase, TEST_START_MS } from "@/testing/database";
import { rawRows } from "@/testing/rawRows";
import type { BoundDatabase } from "../open";

async function openSource() {
  const source = await openTestDatabase({ ids: createCountingIds("source") });
  const rows = rawRows(source.driver);
  await rows.user("u");
  await rows.conversation("c");
  return { ...source, rows };
}

// The three calls start without waiting for one another, so only the queue behind the transactor
// sets their order. The export must hold "Before" and its one member row, and nothing of "After".
test("an export waits for the write before it, and the write after it waits for the export", async () => {
  const { db } = await openTestDatabase();
  const [, snapshot] = await Promise.all([
    db.conversations.createConversation({ title: "Before" }),
    db.portable.exportSnapshot(),
    db.conversations.createConversation({ title: "After" }),
  ]);
  expect(snapshot).toMatchObject({
    schemaVersion: LATEST_SCHEMA_VERSION,
    createdAtMs: TEST_START_MS,
    localUserId: db.localUserId,
  });
  expect(snapshot.tables.conversations.map((row) => row.title)).toEqual(["Before"]);
  expect(snapshot.tables.conversation_members).toHaveLength(1);
});

test("a long table is exported whole and in order", async () => {
  const { db, rows } = await openSource();
  const times = Array.from({ length: 4001 }, (_, index) => index);
  // Rows go in from the latest to the earliest, so neither the order of insertion nor that of the
  // ids as text ("m10" before "m2") could pass for the order of time.
  for (const time of times.toReversed()) await rows.message(`m${time}`, { created_at_ms: time });
  const { tables } = await db.portable.exportSnapshot();
  expect(tables.messages.map((row) => row.created_at_ms)).toEqual(times);
});

test("bytes in a column fail the export", async () => {
  const { db, driver } = await openSource();
  // SQLite keeps a blob literal as a blob even in a text column, and JSON has no form for bytes.
  await driver.execAsync("UPDATE conversations SET title = x'00'");
  await expect(db.portable.exportSnapshot()).rejects.toMatchObject({ reason: "binary column title" });
});

test("a table that is destroyed in part fails the export", async () => {
  const { db, driver, rows } = await openSource();
  for (let row = 0; row < 300; row++) await rows.message(`m${row}`);
  // Pages are numbered from 1, so the fallback 0 matches no page: nothing is damaged, and the test
  // fails instead of passing by accident.
  const { pageno } = (await driver.getFirstAsync<{ pageno: number }>(
    "SELECT pageno FROM dbstat WHERE name = 'messages' AND pagetype = 'leaf'",
  )) ?? { pageno: 0 };
  // The page's header and cell pointers lie in its first half and stay; the cells they point to
  // are filled from the end and become zeros. `||` yields text, hence the cast back to a blob.
  await driver.runAsync(
    "UPDATE sqlite_dbpage SET data = CAST(substr(data, 1, length(data) / 2) || zeroblob(length(data) / 2) AS BLOB) WHERE pgno = ?",
    [pageno],
  );
  await expect(db.portable.exportSnapshot()).rejects.toThrow("SQLITE_CORRUPT");
});

test("a message that was combined twice is restored, whatever the order of the merges' ids", async () => {
  const { db, rows } = await openSource();
  await rows.message("source");
  await rows.message("first", { deleted_at_ms: 2 });
  await rows.message("second");
  // "z" is made first but sorts after "a". Its combined message is deleted, so only "a" is an
  // active merge of the source.
  await rows.merge("z", "first", ["source"]);
  await rows.merge("a", "second", ["source"]);
  const snapshot = await db.portable.exportSnapshot();
  const target = await openTestDatabase();
  await target.db.portable.restoreSnapshot(snapshot);
  expect(await target.db.portable.exportSnapshot()).toEqual(snapshot);
});

type Db = BoundDatabase;
const file = {
  kind: "file",
  mimeType: "text/plain",
  displayName: "a",
  sizeBytes: 1,
  storageKey: "d-1",
} as const;
const send = (db: Db, conversationId: string) => db.sendMessage({ conversationId, text: "word" });

// Each row names what is written, whether the notebook still counts as blank after it, and the
// write itself, which gets the id of an untitled conversation.
test.each<[string, boolean, (db: Db, conversationId: string) => Promise<unknown>]>([
  ["a deleted message", true, async (db, id) => db.deleteMessage({ messageId: (await send(db, id)).id })],
  [
    "a left-over asset and tag",
    true,
    (db) => Promise.all([db.assets.registerAsset(file), db.plan.createTag("t", "ink")]),
  ],
  ["a message", false, send],
  [
    "a message in the Recycle Bin",
    false,
    (db, id) => send(db, id).then(() => db.deleteConversations({ conversationIds: [id] })),
  ],
  ["a draft", false, (db, conversationId) => db.drafts.upsertDraft({ conversationId, text: "unsent" })],
  ["a title", false, (db) => db.conversations.createConversation({ title: "Named" })],
  ["an unsent attachment", false, (db) => db.assets.registerAsset({ ...file, storageKey: "in-tray" })],
  [
    "an unsent attachment of an erased conversation",
    true,
    async (db, id) => {
      await db.assets.registerAsset({ ...file, storageKey: "in-tray" });
      await db.deleteConversations({ conversationIds: [id] });
      // With the only conversation gone, the asset in the tray no longer counts: `isBlank` looks
      // at tray assets only while some conversation exists.
      await db.purgeConversations({ conversationIds: [id] });
    },
  ],
])("a notebook with %s takes a restore: %s", async (_what, isBlank, write) => {
  const source = await openSource();
  // The left-over case registers an asset with the same storage key, so the restore has to remove
  // that row before the snapshot can take its place.
  await source.db.assets.registerAsset(file);
  const snapshot = await source.db.portable.exportSnapshot();
  const { db } = await openTestDatabase();
  await write(db, (await db.conversations.createConversation({})).id);
  const [before, ownerId] = [await db.portable.exportSnapshot(), await db.portable.ownerId()];

  // Empty in the cases without an "in-tray" asset; a left-over asset outside the tray doesn't stop
  // a restore.
  const tray = before.tables.assets
    .filter((row) => row.storage_key === "in-tray")
    .map((row) => String(row.id));
  expect(await db.portable.isBlank(tray)).toBe(isBlank);
  const failure = await db.portable.restoreSnapshot(snapshot, tray).then(
    () => null,
    (error) => error.name,
  );
  expect(failure).toBe(isBlank ? null : "RestoreTargetNotEmptyError");
  // A refused restore leaves the earlier rows as they were; a successful one leaves none of them,
  // not even the untitled conversation.
  expect(await db.portable.exportSnapshot()).toEqual(isBlank ? snapshot : before);
  // The owner id is renewed at the end of a successful restore, and a refusal throws before that.
  expect((await db.portable.ownerId()) !== ownerId).toBe(isBlank);
});

test("changes are counted without an event, drafts apart, undone with their transaction, and over a restart", async () => {
  const { db } = await openTestDatabase({ name: "counted.db" });
  const { id: conversationId } = await db.conversations.createConversation({});
  const start = await db.portable.changeCounts();
  const next = db.portable.nextChange(start);
  // The message is sent and then rolled back. If its count outlived the rollback, `next` would
  // answer with a higher `content` than the one expected below.
  await db.transaction((db) => send(db, conversationId).then(() => Promise.reject())).catch(() => {});
  await db.drafts.upsertDraft({ conversationId, text: "unsent" });
  expect(await next).toEqual({ ...start, drafts: start.drafts + 1 });
  await db.plan.createTag("quiet", "ink");
  await db.close();
  const again = await openTestDatabase({ name: "counted.db" });
  const atOpening = { ...start, content: start.content + 1, drafts: start.drafts + 1 };
  expect(await again.db.portable.changeCounts()).toEqual(atOpening);
  // This raises the current counts but must not move those from the opening.
  await again.db.plan.createTag("loud", "ink");
  expect(await again.db.portable.countsAtOpening()).toEqual(atOpening);
});

test("what expires is counted apart from what somebody erases", async () => {
  const { db } = await openTestDatabase();
  const { id: expiring } = await db.conversations.createConversation({});
  const { id: erased } = await db.conversations.createConversation({});
  await db.drafts.upsertDraft({ conversationId: expiring, text: "unsent" });
  const orphan = await db.assets.registerAsset(file);
  await db.deleteConversations({ conversationIds: [expiring, erased] });
  const before = await db.portable.changeCounts();
  await db.purgeConversations({ conversationIds: [erased] });
  const { content, expired } = await db.portable.changeCounts();
  expect([content > before.content, expired]).toEqual([true, 0]);

  // Functions, not promises, so that the counts can be read before each step begins. The order
  // matters: an orphan has to be collected before it can be purged.
  const expirations = [
    () => db.purgeExpiredConversations(TEST_START_MS + 31 * DAY_MS),
    () => db.assets.collectOrphans(TEST_START_MS + DAY_MS),
    () => db.assets.purgeCollected([orphan.id]),
  ];
  for (const expire of expirations) {
    const counts = await db.portable.changeCounts();
    await expire();
    const now = await db.portable.changeCounts();
    // Only `expired` may move, though the expiring conversation had a draft.
    expect(now).toEqual({ ...counts, expired: now.expired });
    expect(now.expired).toBeGreaterThan(counts.expired);
  }
});

test("of another notebook's copy that was taken over, earlier parts may come late, and a later one is left alone", async () => {
  const { db } = await openTestDatabase();
  const own = String(await db.portable.claimCopy(["other 10"], true));
  // Numbers are compared as numbers: 9 is below the 10 that was taken over, while as text "9"
  // would come after "10".
  expect(await db.portable.claimCopy([own, "other 9"], false)).not.toBeNull();
  expect(await db.portable.claimCopy([own, "other 11"], false)).toBeNull();
});

test("a copy that a lost device has written since the notebook's backup isn't known, whatever was saved meanwhile", async () => {
  const { db } = await openTestDatabase();
  const claim = async (...found: string[]) => db.portable.claimCopy(found, false);
  const first = String(await claim());
  const second = String(await claim(first));
  // The same owner and number 2, but another mark, as if two devices had gone on from one backup.
  const onLostDevice = second.replace(/.$/, "x");
  expect(await claim(onLostDevice)).toBeNull();
  // The refused claim wrote nothing, so this copy gets number 3.
  const third = String(await claim(first, second));
  // With the last number 3, number 2 has age 1 and is compared with the last mark but one, which
  // differs.
  expect(await claim(third, onLostDevice)).toBeNull();
  // A version without marks wrote this one.
  expect(await claim(third, second.split(" ").slice(0, 2).join(" "))).toBeNull();
  expect(await claim(third, second)).not.toBeNull();
});

test("a write doesn't wait for the snapshot's file, which is of one moment all the same", async () => {
  const { db, rows } = await openSource();
  for (let number = 0; number < 1200; number++) await rows.message(`m${number}`);
  const exporting = db.portable.exportSnapshotFile();
  // By now the conversations have been read, and not yet all messages.
  await giveWay();
  // Both writes get in between the export's reads. They raise `content`, so the export starts
  // again and its file must hold the late message too.
  await db.sendMessage({ conversationId: (await db.conversations.createConversation({})).id, text: "late" });
  const { file, changes } = await exporting;
  expect(await file.text()).toBe(JSON.stringify(await db.portable.exportSnapshot()));
  expect(changes).toEqual(await db.portable.changeCounts());
});

const asset = {
  id: "a",
  kind: "file",
  mime_type: "text/plain",
  display_name: "a",
  size_bytes: 1,
  created_at_ms: 1,
};

/**
 * Valid as it stands, so a damaged row below fails for the one thing that is changed in it.
 */
const tag = { id: "t", name: "t", color: "ink", created_at_ms: 1 };

// Column names can't be bound as parameters, so odd ones must be refused before they enter a
// statement. `rowid` is refused as well, since SQLite would accept it undeclared. The last two
// rows get past these checks and fail in SQLite itself.
test.each<[string, Partial<PortableSnapshot["tables"]>]>([
  ["invalid snapshot: storage key", { assets: [{ ...asset, storage_key: "../orvelline.db" }] }],
  ["invalid snapshot: local user", { users: [] }],
  ["invalid snapshot: tags column name", { tags: [{ 'id") SELECT (1': 1 }] }],
  ["invalid snapshot: tags column name", { tags: [{ ...tag, rowid: 2 ** 62 }] }],
  ["invalid snapshot: tags.created_at_ms value", { tags: [{ ...tag, created_at_ms: "yesterday" }] }],
  ["invalid snapshot: tags.created_at_ms value", { tags: [{ ...tag, created_at_ms: 1e300 }] }],
  ["no column named unknown", { tags: [{ unknown: 1 }] }],
  ["FOREIGN KEY", { conversation_tags: [{ conversation_id: "c", tag_id: "missing" }] }],
])("a restore that fails with %j changes nothing", async (message, damage) => {
  const snapshot = await (await openSource()).db.portable.exportSnapshot();
  const { db } = await openTestDatabase();
  const before = await db.portable.exportSnapshot();
  await expect(
    db.portable.restoreSnapshot({ ...snapshot, tables: { ...snapshot.tables, ...damage } }),
  ).rejects.toThrow(message);
  // By the time SQLite refuses a row, the blank notebook has been erased inside the transaction,
  // so only the rollback brings it back.
  expect(await db.portable.exportSnapshot()).toEqual(before);
});
