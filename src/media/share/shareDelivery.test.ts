/*
 * Takes shares from a posted form to a conversation's draft and tray. The helper posted sends a
 * form through readPostedShare and classifyShared, and start builds a delivery from that over a
 * test database, with mocks for the import, the new conversation and the two callbacks. Drafts and
 * trays are the app's own modules, so the tests can compare what is stored with what an open
 * session shows. Trays are shared by all tests here, which is why start takes care that no two of
 * them use the same conversation id.
 */
import { expect, it, vi } from "vitest";
import { createComposerDraftStore } from "@/drafts/store";
import { readPostedShare } from "@/platform/storage/postedShare";
import type { Asset } from "@/repositories/client";
import { openTestDatabase } from "@/testing/database";
import { attachmentTray } from "../tray/attachmentTray";
import { readTrayRecords, writeTrayIds } from "../tray/trayRecords";
import { classifyShared, mergeDraftText } from "./classifyShared";
import { createShareDelivery, type DeliveryDependencies } from "./shareDelivery";

// Vitest lifts this above the imports, so whatever loads the key-value store gets the fake one.
vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

const file = (name: string, type = "image/png") => new File(["a"], name, { type });
/**
 * The names run from zero: numbered("new", 2) gives new0 and new1.
 */
const numbered = (stem: string, count: number) => Array.from({ length: count }, (_, index) => stem + index);

async function posted(texts: Record<string, string>, files: File[] = []) {
  const body = new FormData();
  for (const [name, text] of Object.entries(texts)) body.set(name, text);
  // Appended, as setting the field again would replace the file before it.
  for (const each of files) body.append("files", each);
  return classifyShared(await readPostedShare(new Request("http://app/share", { method: "POST", body })));
}

let conversationsMade = 0;

async function start(text: string, files: File[], changes: Partial<DeliveryDependencies> = {}) {
  const { db } = await openTestDatabase();
  // Trays outlive a test, and every test database counts its ids from the start.
  for (let made = 0; made < conversationsMade; made++) await db.conversations.createConversation();
  // One for the conversation made below and one for the single one that toNew can make. The second
  // call of start therefore first uses up two ids and works on the third.
  conversationsMade += 2;
  const { id } = await db.conversations.createConversation();
  const { drafts: draftRows, editSessions, focusDrafts, messages } = db;
  // Each call opens a separate store on the same tables, so a test can save a draft that the
  // delivery's own store has not read yet.
  const openDrafts = () =>
    createComposerDraftStore({ drafts: draftRows, editSessions, focusDrafts, messages });
  const drafts = openDrafts();
  // The mock import uses the file's name as the asset's id, so the tray tells which files came in,
  // and it refuses a file called "bad" with null. A test replaces single entries through
  // `changes`.
  const dependencies = {
    drafts,
    notebook: { assets: { getAsset: async (id: string) => ({ id }) as Asset }, messages },
    importFile: vi.fn(async ({ name }) => (name === "bad" ? null : ({ id: name } as Asset))),
    createConversation: vi.fn(() => db.conversations.createConversation()),
    onRefused: vi.fn(),
    onDelivered: vi.fn(),
    ...changes,
  };
  const delivery = createShareDelivery(await posted({ text }, files), dependencies);
  return { ...dependencies, db, id, delivery, openDrafts, error: () => delivery.state.getSnapshot().error };
}

it("sorts a posted form, and keeps only so much of it", async () => {
  const files = [
    file("100%.png"),
    file(" ", "text/plain"),
    file("a.mp3", "audio/mpeg"),
    file("b", "video/mp4"),
    file("c.HEIC", ""),
  ];
  // The link equals the text but for outer space, so it appears once. The blank name gets a
  // substitute, the ending alone makes c.HEIC an image, and the audio file is the one dropped.
  expect(await posted({ title: "Title", text: " a\nb ", url: "a\nb" }, files)).toMatchObject({
    text: "Title\na\nb",
    files: [
      { name: "100%.png", kind: "image" },
      { name: "Shared file", kind: "file" },
      { kind: "video" },
      { kind: "image" },
    ],
    dropped: 1,
  });
  const flood = await posted(
    { text: "a".repeat(50_000) },
    numbered("p", 25).map((name) => file(name)),
  );
  // Of 50,000 characters 20,000 stay, and of 25 files 20, with the other 5 counted as dropped.
  expect([flood.text.length, flood.files.length, flood.dropped]).toEqual([20_000, 20, 5]);
  // A body that is no form is answered with a count of refused items; it doesn't throw.
  expect(await readPostedShare(new Request("http://app/", { method: "POST", body: "?" }))).toMatchObject({
    refused: 1,
  });
});

/**
 * With a line break, X and an emoji of two code units this comes to 10,001. The expected text ends
 * after 9,999, so the emoji is left out whole and not halved. With "bc " it is exactly 10,000
 * long, and the draft then stays as it is, trailing space included.
 */
const long = "a".repeat(9997);
it.each([
  ["Note  \n", "X", "Note\nX", false],
  [" \n", "X", "X", false],
  ["Note ", "", "Note ", false],
  [long, "X😀", `${long}\nX`, true],
  [`${long}bc `, "X", `${long}bc `, true],
])("merges draft and shared text, case %#", (draft, shared, text, cut) => {
  expect(mergeDraftText(draft, shared)).toEqual({ text, cut });
});

it("adds to the stored draft and tray of an unopened conversation, and counts what stays out", async () => {
  const files = [file("a.mp3", "audio/mpeg"), ...["bad", ...numbered("new", 4)].map((name) => file(name))];
  const { db, id, delivery, openDrafts, importFile, onDelivered } = await start("shared", files);
  // Written through another store, so the delivery must read the stored draft before it adds to
  // it.
  const earlier = openDrafts().session(id);
  earlier.setText("Note");
  await earlier.flush();
  writeTrayIds(
    id,
    numbered("old", 8).map((assetId) => ({ id: assetId })),
  );

  // The second call finds the delivery busy and returns at once. The later one does too, because a
  // delivery that succeeded stays busy.
  await Promise.all([delivery.to(id), delivery.to(id)]);
  await delivery.to(id);
  expect((await db.drafts.getDraft(id))?.text).toBe("Note\nshared");
  expect(readTrayRecords(id).map((record) => record.id)).toEqual([...numbered("old", 8), "new0", "new1"]);
  // Eight old items leave two places: "bad" fails without taking one, new0 and new1 fill them, and
  // new2 is never tried. Not added are thus the audio file, "bad", new2 and new3.
  expect(importFile).toHaveBeenCalledTimes(3);
  expect(onDelivered).toHaveBeenCalledExactlyOnceWith({
    conversationId: id,
    notAdded: 4,
    diskFull: false,
    textCut: false,
  });
});

it("delivers the text where the disk has no room for the files, and says why they stay out", async () => {
  const importFile = () => Promise.reject(new DOMException("full", "QuotaExceededError"));
  const { id, delivery, drafts, onDelivered } = await start("shared", [file("new")], { importFile });
  await delivery.to(id);
  expect(drafts.session(id).getSnapshot().text).toBe("shared");
  expect(onDelivered).toHaveBeenCalledWith(expect.objectContaining({ notAdded: 1, diskFull: true }));

  // Without text nothing would arrive, so the attempt fails. A rejected import counts as failed
  // but not as refused, which is why onRefused stays silent.
  const withoutText = await start("", [file("new")], { importFile });
  await withoutText.delivery.to(withoutText.id);
  expect(withoutText.error()).toBe("noRoom");
  expect(withoutText.onRefused).not.toHaveBeenCalled();
});

// The edit is noticed before the tray is touched, so the first attempt reports it although reading
// the assets would fail as well. Once the edit is cancelled, the same delivery gets as far as the
// tray and stops there.
it("changes nothing while a message is edited, or when the stored tray can't be read", async () => {
  const { db, id, delivery, drafts, error } = await start("shared", [file("new")], {
    notebook: {
      assets: { getAsset: () => Promise.reject(new Error()) },
      messages: { getMessage: async () => null },
    },
  });
  const session = drafts.session(id);
  writeTrayIds(id, [{ id: "old" }]);
  session.beginEdit(await db.sendMessage({ conversationId: id, text: "sent" }));
  await delivery.to(id);
  expect(error()).toBe("shareIntoEditing");
  session.cancelEdit();
  await delivery.to(id);
  expect([error(), session.getSnapshot().text, attachmentTray.get(id)]).toEqual(["shareIntoFailed", "", []]);
  // The stored record outlives the failure, so a later attempt can still restore it.
  expect(readTrayRecords(id)).toEqual([{ id: "old" }]);
});

// The first pair of calls makes one attempt, as the second finds it busy. The failure ends the
// busy state, so the third call is a real new attempt, and it reuses the conversation already
// made.
it("makes one new conversation, however often the share fails", async () => {
  const { delivery, createConversation, onRefused, error } = await start("", [file("bad")]);
  await Promise.all([delivery.toNew(), delivery.toNew()]);
  await delivery.toNew();
  expect(error()).toBe("shareIntoFailed");
  expect(onRefused).toHaveBeenCalled();
  expect(createConversation).toHaveBeenCalledOnce();
});
