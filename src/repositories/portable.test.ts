/*
 * Checks how a whole notebook is exported as a snapshot and restored into another database.
 * `openSource` supplies a database with one user and one conversation, and most tests add or
 * damage rows before they export. Restores are judged by exporting the target again and comparing
 * whole snapshots, so a difference in any exported table would show.
 */
import { expect, test } from "vitest";
import type { PortableSnapshot } from "@/database";
import { createCountingIds, openTestDatabase, TEST_START_MS } from "@/testing/database";
import { rawRows } from "@/testing/rawRows";

/**
 * `rows` writes through the driver and not through the repositories, so tests can set ids, times
 * and deletion marks directly.
 */
async function openSource() {
  const source = await openTestDatabase({ ids: createCountingIds("source") });
  const rows = rawRows(source.driver);
  await rows.user("u");
  await rows.conversation("c");
  return { ...source, rows };
}

test("an export waits for the write before it, and the write after it waits for the export", async () => {
  const { db } = await openTestDatabase();
  // The three calls start without waiting for each other, so their order here is the order in
  // which they must take effect.
  const [, snapshot] = await Promise.all([
    db.conversations.createConversation({ title: "Before" }),
    db.portable.exportSnapshot(),
    db.conversations.createConversation({ title: "After" }),
  ]);
  // The version is written out as a number, so a change of the exported version fails here.
  expect(snapshot).toMatchObject({
    schemaVersion: 25,
    createdAtMs: TEST_START_MS,
    localUserId: db.localUserId,
  });
  expect(snapshot.tables.conversations.map((row) => row.title)).toEqual(["Before"]);
  expect(snapshot.tables.conversation_members).toHaveLength(1);
});

test("a long table is exported whole and in order", async () => {
  const { db, rows } = await openSource();
  const times = Array.from({ length: 4001 }, (_, index) => index);
  // Rows go in from 4000 down to 0, and as text `m10` sorts before `m2`. Neither the order of
  // insertion nor that of the ids would give the expected result.
  for (const time of times.toReversed()) await rows.message(`m${time}`, { created_at_ms: time });
  const { tables } = await db.portable.exportSnapshot();
  expect(tables.messages.map((row) => row.created_at_ms)).toEqual(times);
});

test("bytes in a column fail the export", async () => {
  const { db, driver } = await openSource();
  // SQLite keeps a blob as a blob even in a text column, so the export meets bytes where it
  // expects a title.
  await driver.execAsync("UPDATE conversations SET title = x'00'");
  await expect(db.portable.exportSnapshot()).rejects.toMatchObject({ reason: "binary column title" });
});

test("a message that was combined twice is restored, whatever the order of the merges' ids", async () => {
  const { db, rows } = await openSource();
  await rows.message("source");
  await rows.message("first", { deleted_at_ms: 2 });
  await rows.message("second");
  // Merge `z` is written before `a`, so going by id would reverse them.
  await rows.merge("z", "first", ["source"]);
  await rows.merge("a", "second", ["source"]);
  const snapshot = await db.portable.exportSnapshot();
  const target = await openTestDatabase();
  await target.db.portable.restoreSnapshot(snapshot);
  // Equality covers `localUserId` too: the target takes over the user of the source.
  expect(await target.db.portable.exportSnapshot()).toEqual(snapshot);
});

test("a notebook with a conversation, even a trashed one, takes no restore", async () => {
  const { db, driver } = await openSource();
  await driver.execAsync("UPDATE conversations SET deleted_at_ms = 2");
  const snapshot = await db.portable.exportSnapshot();
  await expect(db.portable.restoreSnapshot(snapshot)).rejects.toMatchObject({
    name: "RestoreTargetNotEmptyError",
  });
});

const asset = {
  id: "a",
  kind: "file",
  mime_type: "text/plain",
  display_name: "a",
  size_bytes: 1,
  created_at_ms: 1,
};

const tag = { id: "t", name: "t", color: "ink", created_at_ms: 1 };

// Each row replaces whole tables of a good snapshot. `rowid` is a name that SQLite accepts without
// a declared column, so it has to be refused by name; 1e300 is a number, but beyond a 64-bit
// integer. The last two messages are SQLite's own.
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
  // `toThrow` looks for the text anywhere in the message, so a fragment such as `FOREIGN KEY` is
  // enough.
  await expect(
    db.portable.restoreSnapshot({ ...snapshot, tables: { ...snapshot.tables, ...damage } }),
  ).rejects.toThrow(message);
  expect(await db.portable.exportSnapshot()).toEqual(before);
});
