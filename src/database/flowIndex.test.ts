/*
 * Holds the insert triggers, which extend `message_flow_index` one relation at a time, against
 * `rebuildFlowIndex`, which computes it anew. Relations are written as source, kind and target;
 * rows read back as message, kind, point and depth.
 */
import { expect, test } from "vitest";
import { openSchema } from "@/testing/rawRows";
import { rebuildFlowIndex } from "./flowIndex";

const INDEX = "SELECT message_id, flow_kind, point_message_id, depth FROM message_flow_index ORDER BY 1, 2";

/**
 * B is marked as deleted throughout, which shows that a deleted message still passes its tree on.
 */
async function openWith(relations: string[]) {
  const file = await openSchema();
  for (const id of "ABCX") await file.message(id, { deleted_at_ms: id === "B" ? 2 : null });
  for (const relation of relations) await file.relation(...(relation.split(" ") as [string, string, string]));
  return file;
}

// In the last case B also continues X, so the reply C starts at B with depth 1 instead of reaching
// A with depth 2.
test.each([
  [
    ["B continuation A", "C continuation B"],
    ["B continuation A 1", "C continuation A 2"],
  ],
  [
    ["B reply A", "C reply B"],
    ["B reply A 1", "C reply A 2"],
  ],
  [
    ["B continuation A", "C reply B"],
    ["B continuation A 1", "C reply B 1"],
  ],
  [
    ["B reply A", "C continuation B"],
    ["B reply A 1", "C continuation B 1"],
  ],
  [
    ["B reply A", "B continuation X", "C reply B"],
    ["B continuation X 1", "B reply A 1", "C reply B 1"],
  ],
])("the triggers and the rebuild agree on %j", async (relations, rows) => {
  const file = await openWith(relations);
  expect(await file.lines(INDEX)).toEqual(rows);
  await rebuildFlowIndex(file.driver);
  expect(await file.lines(INDEX)).toEqual(rows);
});

test("a removed relation takes only its own row; the rebuild mends the rest", async () => {
  const file = await openWith(["B reply A", "C reply B"]);
  await file.driver.execAsync("DELETE FROM message_relations WHERE source_message_id = 'B'");
  // C keeps the point and depth that it got through B, although B no longer replies to A.
  expect(await file.lines(INDEX)).toEqual(["C reply A 2"]);
  await rebuildFlowIndex(file.driver);
  expect(await file.lines(INDEX)).toEqual(["C reply B 1"]);
});

// Each target is itself a reply, so no relation starts a tree and the rebuild only clears the
// table.
test("a ring of replies ends without rows", async () => {
  const file = await openWith(["B reply A", "A reply B"]);
  await rebuildFlowIndex(file.driver);
  expect(await file.lines(INDEX)).toEqual([]);
});
