/*
 * Feeds hand-made JSON texts to `parseSnapshot` and checks which of its two errors comes out, with
 * which details, and how it fills in or skips tables.
 */
import { expect, test } from "vitest";
import { LATEST_SCHEMA_VERSION, PORTABLE_TABLES, parseSnapshot, snapshotCounts } from "../portable";

/**
 * The defaults pass every check, and `change` is spread last, so a case breaks just what it names.
 */
const text = (change: object) =>
  JSON.stringify({
    format: "orvelline-snapshot",
    formatVersion: 1,
    schemaVersion: 25,
    createdAtMs: 1,
    localUserId: "u",
    tables: {},
    ...change,
  });

// The reason shows which check stopped the text: "[]" counts as an object and so gets as far as
// the format.
test.each([
  ["not JSON", "{"],
  ["not an object", "null"],
  ["wrong format", "[]"],
  ["schema version", text({ schemaVersion: 0 })],
  ["schema version", text({ schemaVersion: 2.5 })],
  ["local user", text({ localUserId: "" })],
  ["created at", text({ createdAtMs: "1" })],
  ["tables", text({ tables: null })],
  ["messages rows", text({ tables: { messages: {} } })],
  ["messages row", text({ tables: { messages: [[]] } })],
  ["messages column name", text({ tables: { messages: [{ "id) VALUES (1); --": 1 }] } })],
  ["messages.text value", text({ tables: { messages: [{ text: true }] } })],
])("invalid: %s (%#)", (reason, document) => {
  expect(() => parseSnapshot(document)).toThrow(
    expect.objectContaining({ name: "SnapshotInvalidError", reason }),
  );
});

test.each([
  [{ formatVersion: 2 }, 2, 1],
  [{ formatVersion: undefined }, Number.NaN, 1],
  [{ formatVersion: { toString: 1, valueOf: 1 } }, Number.NaN, 1],
  [{ schemaVersion: LATEST_SCHEMA_VERSION + 1 }, LATEST_SCHEMA_VERSION + 1, LATEST_SCHEMA_VERSION],
])("too new: %j", (change, found, supported) => {
  expect(() => parseSnapshot(text(change))).toThrow(
    expect.objectContaining({ name: "SnapshotTooNewError", found, supported }),
  );
});

test("missing tables read as empty, and unknown ones are ignored", () => {
  // `later` holds no rows, so checking it like a known table would fail.
  const snapshot = parseSnapshot(text({ tables: { users: [{ id: "u" }], later: true } }));
  expect(Object.entries(snapshotCounts(snapshot))).toEqual(
    PORTABLE_TABLES.map((table) => [table, table === "users" ? 1 : 0]),
  );
});
