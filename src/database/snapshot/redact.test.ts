/*
 * Fills every table with one deleted row whose texts name their own columns, redacts that, and
 * lists what is left.
 */
import { expect, test } from "vitest";
import { openSchema } from "@/testing/rawRows";
import { PORTABLE_TABLES, type PortableSnapshot } from "./document";
import { redactDeleted } from "./redact";

test("of deleted rows, no column but these leaves the device with a text that is no id", async () => {
  const { driver } = await openSchema();
  const tables = {} as PortableSnapshot["tables"];
  for (const table of PORTABLE_TABLES) {
    const columns = await driver.getAllAsync<{ name: string }>(
      "SELECT name FROM pragma_table_info(?) WHERE type <> 'INTEGER'",
      [table],
    );
    // A value such as "tags.name" tells by itself which column let it through.
    const texts = columns.map(({ name }) => [name, `${table}.${name}`]);
    tables[table] = [{ ...Object.fromEntries(texts), deleted_at_ms: 1 }];
  }
  const redacted = redactDeleted({ tables } as PortableSnapshot);
  const left = Object.values(redacted.tables).flat().flatMap(Object.values);
  // Values that end in "id" count as ids and are skipped. A new text column that survives
  // redaction fails here until it is added, in table and column order.
  expect(left.filter((value) => typeof value === "string" && !value.endsWith("id"))).toEqual([
    "users.display_name",
    "conversations.avatar_color",
    "conversation_members.role",
    "message_relations.relation_type",
    "message_relations.metadata_json",
    "message_merges.mode",
    "message_marks.kind",
    "conversation_events.kind",
    "drafts.mode",
    "tags.name",
    "tags.color",
  ]);
});
