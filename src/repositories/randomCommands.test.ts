import { expect, test } from "vitest";
import { parseSnapshot } from "@/database";
import { findInconsistencies } from "@/testing/consistency";
import { openTestDatabase } from "@/testing/database";
import { createRandom } from "@/testing/random";
import { createRandomCommands } from "@/testing/randomCommands";

test("through 2,000 random commands a notebook stays consistent, and its copy holds the same rows", async () => {
  const random = createRandom(2);
  // Ids in no order and a clock that stalls and steps back: neither may be what keeps the tables right.
  const ids = { create: () => `${random.below(2 ** 32)}-${random.below(2 ** 32)}` };
  const { db, driver, clock, events } = await openTestDatabase({ ids });
  const commands = createRandomCommands(1);
  const succeeded = new Set<string>();

  for (let step = 1; step <= 2000; step++) {
    clock.advance(random.pick([0, 1, 60_000, -60_000]));
    const command = await commands.next(db);
    events.length = 0;
    const outcome = await commands.run(db, command);
    if (outcome.done) succeeded.add(command.name);
    else expect(events, `events of the refused ${command.name}`).toEqual([]);
    // Along the way, because a later purge or restore can wipe out the trace of a fault.
    if (step % 100 > 0) continue;
    // In a turn of its own: the index may still follow a deletion.
    const found = await db.transaction(() => findInconsistencies(driver));
    expect(found, `after ${step} commands`).toEqual([]);
  }

  expect([...succeeded]).toEqual(
    expect.arrayContaining([
      "mergeMessages",
      "undoMerge",
      "undoMessageRelation",
      "moveMessages",
      "undoMove",
      "moveExcerpt",
      "duplicateConversation",
      "restoreConversations",
      "purgeConversations",
    ]),
  );

  const snapshot = await db.portable.exportSnapshot();
  const copy = await openTestDatabase();
  await copy.db.portable.restoreSnapshot(parseSnapshot(JSON.stringify(snapshot)));
  // A restore leaves the Recycle Bin out.
  await db.purgeExpiredConversations(Number.MAX_SAFE_INTEGER);
  const [restored, kept] = await Promise.all([copy.db, db].map(({ portable }) => portable.exportSnapshot()));
  expect({ ...restored?.tables, assets: [] }).toEqual({ ...kept?.tables, assets: [] });
}, 120_000);
