import { expect, it } from "vitest";
import { openKeyValueFile } from "./keyValueFile";
import { openMemoryConnection } from "./memory";

it("keeps values across a reopening and follows the page's copy", async () => {
  const first = openKeyValueFile(await openMemoryConnection("storage.db"));
  first.setItemSync("kept", "old");
  first.setItemSync("kept", "new");
  first.setItemSync("removed", "x");
  first.removeItemSync("removed");
  first.removeItemSync("never set");
  first.close();

  const connection = await openMemoryConnection("storage.db");
  const second = openKeyValueFile(connection);
  expect([second.getItemSync("kept"), second.getItemSync("removed")]).toEqual(["new", null]);
  expect(connection.db.selectValue("PRAGMA user_version")).toBe(1);
  second.replaceAll([["other", ""]]);
  expect(second.entries()).toEqual([["other", ""]]);
});
