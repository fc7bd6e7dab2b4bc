/*
 * Runs the Recycle Bin against a test database, with announcements, page files and key-value
 * storage replaced by fakes. fillBin deletes conversations and hands back the bin with helpers to
 * open it, read its state and wait until it is idle. Erasing only asks at first, so the tests
 * answer the alert through confirm and then wait. The cases cover countdowns, sort orders, expiry,
 * shared files, large numbers, and failures part of the way.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { DAY_MS, trashDaysLeft } from "@/domain";
import { checkedAssetUri } from "@/media/files/assetFiles";
import { createLocalDocumentStorage, importWanted } from "@/media/import/importStore";
import { registerCandidate } from "@/media/import/registerImport";
import { attachmentTray } from "@/media/tray/attachmentTray";
import { answerAlert, currentAlert } from "@/platform/alert";
import { fakeAnnounce } from "@/platform/fakes/announce";
import { holdFile } from "@/platform/files/pageFiles";
import { stringsForLanguageTag } from "@/strings/language";
import { openTestDatabase } from "@/testing/database";
import { createRecycleBin } from "./recycleBin";
import { orderTrash, trashCountdown } from "./trashRules";

// Vitest hoists these mocks above the imports, so the modules under test receive the fakes too.
vi.mock("@/platform/announce", () => import("@/platform/fakes/announce"));
vi.mock("@/platform/files/pageFiles", () => import("@/platform/fakes/pageFiles"));
vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

async function fillBin(count: number) {
  const { db, clock } = await openTestDatabase();
  async function trash() {
    const { id } = await db.conversations.createConversation({ title: "Old" });
    await db.deleteConversations({ conversationIds: [id] });
  }
  for (let index = 0; index < count; index++) await trash();
  const bin = createRecycleBin(db);
  // A function, not a value: a snapshot kept from earlier wouldn't show later changes.
  const now = bin.state.getSnapshot;
  async function open() {
    // open returns its own cleanup, which has to run when the test ends, even a failed one.
    onTestFinished(bin.open());
    // An empty array is truthy, so an empty bin ends the wait as well; only null without a failure
    // goes on waiting.
    await vi.waitUntil(() => now().list ?? now().failed, 10_000);
    return now().list?.map(({ id }) => id) ?? [];
  }
  return { db, clock, trash, bin, now, open, settled: () => vi.waitUntil(() => !now().busy, 20_000) };
}

/** Presses the alert's last button, and answers its message and that button's text. */
function confirm() {
  const alert = currentAlert.getSnapshot();
  // Without an alert both answers are undefined, which fails the comparison in the test that
  // called.
  if (alert) answerAlert(alert, alert.buttons.at(-1));
  return [alert?.message, alert?.buttons.at(-1)?.text];
}

// A part of a day counts as a whole one: after 29 days and 1 ms, just under a day of the 30 is
// left, hence tomorrow.
test.each([
  [30 * DAY_MS, "Erased today"],
  [29 * DAY_MS + 1, "Erased tomorrow"],
  [1, "Erased in 30 days"],
])("deleted %i ms ago: %s", (ago, text) => {
  expect(trashCountdown(trashDaysLeft(0, ago), stringsForLanguageTag("en"))).toBe(text);
});

// The ages are 23, 29, 22 and 22 days. c and d tie and keep their given order both ways. With 30
// days to live, a has 7 left and b has 1, while c and d have 8 and drop out of "expiring".
test.each([
  ["newest", "cdab"],
  ["oldest", "bacd"],
  ["expiring", "ba"],
] as const)("the order %s", (order, ids) => {
  const rows = Object.entries({ a: 23, b: 29, c: 22, d: 22 }).map(([id, days]) => ({
    id,
    deletedAt: -days * DAY_MS,
  }));
  expect(orderTrash(rows, order, 0).map(({ id }) => id)).toEqual([...ids]);
});

test("opening erases what has expired", async () => {
  const { clock, trash, open } = await fillBin(2);
  // Takes the first two past their 30 days; the one deleted afterwards is the only one to remain.
  clock.advance(31 * DAY_MS);
  await trash();
  expect(await open()).toHaveLength(1);
});

test.each(["by hand", "after 30 days"])(
  "a file that another conversation is about to send outlives its erasure %s",
  async (how) => {
    const { db, clock } = await openTestDatabase();
    const imports = createLocalDocumentStorage();
    // Choosing the same content again has to lead to the asset already stored: the count below
    // reaches 2 although five choices were made.
    async function choose(content: string) {
      const uri = holdFile(new Blob([content]), "a.txt");
      const file = await importWanted(imports, { uri, name: "a.txt", mimeType: "text/plain" });
      return registerCandidate(db.assets, "documents", file);
    }
    const sent = [await choose("waits"), await choose("arrives"), await choose("unused")];
    const other = (await db.conversations.createConversation({})).id;
    const erased = (await db.conversations.createConversation({})).id;
    await db.sendMessage({ conversationId: erased, text: "", assetIds: sent.map(({ id }) => id) });
    await db.deleteConversations({ conversationIds: [erased] });

    // "waits" is in the tray before the erasure, while "arrives" is chosen now and added only
    // afterwards, so both moments are covered.
    attachmentTray.add(other, [await choose("waits")]);
    const arriving = await choose("arrives");
    // Here the conversation has expired by the time the bin opens, so opening erases it.
    if (how === "after 30 days") clock.advance(31 * DAY_MS);
    const bin = createRecycleBin(db);
    onTestFinished(bin.open());
    await vi.waitUntil(() => bin.state.getSnapshot().list, 20_000);
    bin.erase([erased]);
    confirm();
    // Waits for the removal of "unused", the one file with no further use; the other two must
    // survive it.
    await vi.waitUntil(async () => (await db.assets.usageByKind())[0]?.count === 2, 20_000);
    attachmentTray.add(other, [arriving]);

    const assetIds = attachmentTray.get(other).map(({ id }) => id);
    await db.sendMessage({ conversationId: other, text: "", assetIds });
    expect(await Promise.all(sent.map(checkedAssetUri))).toEqual([
      expect.any(String),
      expect.any(String),
      null,
    ]);
  },
);

test("450 conversations are erased at once", async () => {
  const { db, bin, now, open, settled } = await fillBin(450);
  await open();
  bin.eraseAll();
  expect(confirm()[1]).toBe("Clear all");
  await settled();
  // No alert may be left, since a failure would have raised one.
  expect([now().list, await db.trash.listTrashedConversations(), currentAlert.getSnapshot()]).toEqual([
    [],
    [],
    null,
  ]);
}, 60_000);

test("a failure says that nothing was changed only when that is so", async () => {
  const { db, bin, now, open, settled } = await fillBin(201);
  const ids = await open();
  // Kept before the spy takes its place, so that one call can still reach the real method.
  const restore = db.restoreConversations;
  const failure = new Error("unwritable");
  // The first call fails, the second works and later ones fail. The first attempt therefore
  // changes nothing, while the second restores 200 in one batch and fails on the last, leaving 1
  // of 201.
  vi.spyOn(db, "restoreConversations")
    .mockRejectedValue(failure)
    .mockRejectedValueOnce(failure)
    .mockImplementationOnce(restore);
  await bin.restore(ids);
  expect([confirm()[0], now().list?.length]).toEqual([expect.stringContaining("Nothing was changed"), 201]);
  await bin.restore(ids);
  await settled();
  expect([confirm()[0], now().list?.length]).toEqual([expect.stringContaining("Couldn’t finish"), 1]);
}, 60_000);

test("what leaves the list leaves the reader and the selection, which ends with its last one", async () => {
  const { bin, now, open, settled } = await fillBin(4);
  const [first = "", second = "", ...others] = await open();
  bin.read(now().list?.[0] ?? null);
  await bin.restore([first]);
  expect(now().reading).toBeNull();

  bin.startSelecting();
  // Three are selected; erasing one must leave the other two chosen, and restoring those ends the
  // selection with null, not an empty set.
  for (const id of [second, ...others]) bin.toggle(id);
  bin.erase([second]);
  expect(confirm()).toEqual(["Erase this conversation for good? This can’t be undone.", "Delete"]);
  await settled();
  expect(now().selected).toEqual(new Set(others));
  await bin.restore(others);
  expect([now().selected, fakeAnnounce.texts.at(-1)]).toEqual([null, "2 conversations restored"]);
});

test("a failed listing isn't an empty bin", async () => {
  const { db, bin, now, open } = await fillBin(1);
  // Only the first listing fails, so the retry reaches the real one.
  vi.spyOn(db.trash, "listTrashedConversations").mockRejectedValueOnce(new Error("unreadable"));
  await open();
  expect(now()).toMatchObject({ list: null, failed: true });
  await bin.retry();
  expect(now()).toMatchObject({ list: [{ title: "Old" }], failed: false });
});
