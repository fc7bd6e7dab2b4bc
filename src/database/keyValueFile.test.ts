/*
 * Writes two copies to a named memory file, reopens it and checks which entries count as newer.
 */
import { expect, it } from "vitest";
import { COPY_NUMBER_KEY } from "@/platform/storage/keyValue";
import { openKeyValueFile } from "./keyValueFile";
import { openMemoryConnection } from "./memory";

it("keeps values across a reopening and follows the page's copy", async () => {
  const first = openKeyValueFile(await openMemoryConnection("storage.db"));
  expect(first.entriesAfter(-1)).toEqual([]);
  first.write([
    [COPY_NUMBER_KEY, "9"],
    ["kept", "old"],
    ["removed", "x"],
  ]);
  first.write([
    [COPY_NUMBER_KEY, "10"],
    ["kept", "new"],
    ["removed", null],
  ]);
  first.close();

  const connection = await openMemoryConnection("storage.db");
  const second = openKeyValueFile(connection);
  // Copy 10 is after 9 only when compared as numbers, since the text "10" sorts before "9".
  expect([second.entriesAfter(9), second.entriesAfter(10)]).toEqual([
    [
      ["kept", "new"],
      [COPY_NUMBER_KEY, "10"],
    ],
    [],
  ]);
  expect(connection.db.selectValue("PRAGMA user_version")).toBe(1);
  // The copy number goes too; a missing one counts as 0, which is still after -1.
  second.replaceAll([["other", ""]]);
  expect(second.entriesAfter(-1)).toEqual([["other", ""]]);
});
