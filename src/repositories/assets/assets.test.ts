/*
 * Exercises assets from registration to final removal: validation, attaching, usage figures,
 * swapping with undo, and the collection of orphans. The scenes supply a database and a clock that
 * the tests move by hand, since edit times decide what an undo restores and age decides what may
 * be collected.
 */
import { expect, test } from "vitest";
import { openScene } from "@/testing/scenes";
import { collectOrphanAssets, ORPHAN_GRACE_MS } from "./collection";
import type { Asset, AssetRegisterInput } from "./records";

test("a storage key is registered once, and only well-formed assets are", async () => {
  const { db, asset } = await openScene();
  const first = await asset({ storageKey: "m-1", width: 4 });
  // The second call answers the first asset as it was, so the width below is still 4 and not 8.
  expect(await asset({ storageKey: "m-1", width: 8 })).toBe(first);
  expect(await db.assets.getAsset(first)).toMatchObject({ width: 4, height: null });

  // Keyed by the reason that the error must carry. The keys fail for being empty, holding a wrong
  // character or a line break, or having 65 characters; each metadata case spoils a single field.
  const refused: Record<string, object[]> = {
    storage_key: ["", "../x", "a_b", "a\n", "a".repeat(65)].map((storageKey) => ({ storageKey })),
    metadata: [{ kind: "audio" }, { mimeType: " " }, { displayName: "" }, { sizeBytes: 1.5 }, { width: -1 }],
  };
  for (const [reason, inputs] of Object.entries(refused)) {
    for (const input of inputs as Partial<AssetRegisterInput>[]) {
      await expect(asset(input)).rejects.toMatchObject({ name: "InvalidAssetError", reason });
    }
  }
});

test("attachments keep their order and trimmed captions; a bad list attaches nothing", async () => {
  const { db, send, asset } = await openScene();
  const [a, b] = [await asset(), await asset()];
  // The list order decides, not the order of creation: b gets position 0. Its caption is blank
  // after trimming, so none is stored.
  const sent = await send("", { assetIds: [b, a], assetCaptions: { [a]: " hello ", [b]: " " } });
  const bare = await send("bare");
  // The eleven letters name no assets, yet the error is about the list, because size and
  // duplicates are checked before any lookup. In the last case a is attached before "none" fails,
  // so the whole transaction has to roll back.
  const cases: [string[], string][] = [
    [[a, a], "InvalidAssetAttachmentError"],
    [[..."abcdefghijk"], "InvalidAssetAttachmentError"],
    [[a, "none"], "AssetNotFoundError"],
  ];
  for (const [ids, name] of cases)
    await expect(db.assets.attachToMessage(bare, ids)).rejects.toMatchObject({ name });

  // The bare message is absent from the map rather than present with an empty list.
  expect(await db.assets.getMessageAssets([sent, bare])).toEqual(
    new Map([
      [
        sent,
        [
          { ...(await db.assets.getAsset(b)), messageId: sent, position: 0 },
          { ...(await db.assets.getAsset(a)), messageId: sent, position: 1, caption: "hello" },
        ],
      ],
    ]),
  );
});

test("usage counts an asset once in each conversation outside the trash", async () => {
  const { db, home, send, asset, conversation, trash } = await openScene();
  const [photo, file] = [await asset(), await asset({ kind: "file", sizeBytes: 500 })];
  const [archived, trashed] = [await conversation(), await conversation()];
  // The same photo twice in one conversation, to show that it weighs there once.
  const [older, newer] = [await send("", { assetIds: [photo] }), await send("", { assetIds: [photo] })];
  for (const conversationId of [archived, trashed])
    await send("", { conversationId, assetIds: [photo, file] });
  await db.conversations.archiveConversation(archived);
  await trash(trashed);

  // Counted by asset row, so the photo is 1 image of 100 bytes however many messages carry it.
  expect(await db.assets.usageByKind()).toEqual([
    { kind: "file", count: 1, bytes: 500 },
    { kind: "image", count: 1, bytes: 100 },
  ]);
  // The archived conversation weighs 100 + 500 = 600 and comes first. The trashed one carries the
  // same two assets and is left out.
  expect(await db.assets.usageByConversation(30)).toEqual([
    { conversationId: archived, title: null, archived: true, count: 2, bytes: 600 },
    { conversationId: home, title: "Notes", archived: false, count: 1, bytes: 100 },
  ]);
  // A limit of 0 is raised to 1.
  expect(await db.assets.usageByConversation(0)).toHaveLength(1);
  // This list goes by attachment, so the photo appears once for each of its two messages.
  expect(await db.assets.listConversationAssets(home)).toMatchObject([
    { messageId: newer },
    { messageId: older },
  ]);
});

test("a swap keeps place and caption, and its undo restores the edited time", async () => {
  const { db, clock, send, asset, eventsOf } = await openScene();
  const [original, other, edited] = [await asset(), await asset(), await asset()];
  const messageId = await send("", { assetIds: [original, other], assetCaptions: { [original]: "kept" } });
  const replace = (assetId: string, replacementId: string) =>
    db.replaceMessageAsset({ messageId, assetId, replacementId });
  // The replacement is already attached to this message, and an asset can't be there twice.
  await expect(replace(original, other)).rejects.toMatchObject({ name: "InvalidAssetAttachmentError" });
  // Here the asset to be replaced isn't attached; in the next case the replacement doesn't exist.
  // The id in the error tells which one was missing.
  await expect(replace(edited, other)).rejects.toMatchObject({ name: "AssetNotFoundError", assetId: edited });
  await expect(replace(original, "none")).rejects.toMatchObject({
    name: "AssetNotFoundError",
    assetId: "none",
  });

  const before = await replace(original, edited);
  expect(before).toEqual({ previousEditedAt: null, editedAt: clock.now() });
  expect(await db.messages.getMessage(messageId)).toMatchObject({
    editedAt: clock.now(),
    assets: [{ id: edited, caption: "kept" }, { id: other }],
  });
  // Spreads the swap's answer into the undo, so that it carries both the time to restore and the
  // time the swap gave.
  const undo = { messageId, editedId: edited, originalId: original, ...before };
  expect(await eventsOf(() => db.undoReplaceMessageAsset(undo))).toEqual(["message.updated"]);
  expect(await db.messages.getMessage(messageId)).toMatchObject({
    editedAt: null,
    assets: [{ id: original }, {}],
  });

  // The later edit gives the message a time other than the swap's, so the undo puts the asset back
  // but leaves that newer time alone.
  const again = await replace(original, edited);
  clock.advance(1);
  await db.editMessage({ messageId, text: "changed since" });
  await db.undoReplaceMessageAsset({ ...undo, ...again });
  expect(await db.messages.getMessage(messageId)).toMatchObject({ editedAt: clock.now() });

  clock.advance(1);
  const { previousEditedAt } = await replace(original, edited);
  // Without editedAt there is nothing to compare, so the earlier time returns unconditionally. The
  // clock moved before the swap, or the two times would be equal and prove nothing.
  await db.undoReplaceMessageAsset({ messageId, editedId: edited, originalId: original, previousEditedAt });
  expect(await db.messages.getMessage(messageId)).toMatchObject({ editedAt: previousEditedAt });

  await db.deleteMessage({ messageId });
  await expect(replace(original, edited)).rejects.toMatchObject({ name: "MessageNotFoundError" });
});

// The columns are the replacement, the caption given and the caption read back. Null removes the
// caption, which then reads as undefined, and an asset may replace itself when a caption is given.
test.each([
  ["a copy", " new ", "new"],
  ["a copy", null, undefined],
  ["itself", "new", "new"],
])(
  "a swap for %s takes the caption %j, and its undo brings the old one back",
  async (kind, caption, stored) => {
    const { db, send, asset } = await openScene();
    const originalId = await asset();
    const editedId = kind === "itself" ? originalId : await asset();
    const messageId = await send("", { assetIds: [originalId], assetCaptions: { [originalId]: "old" } });
    const attached = async () =>
      (await db.messages.getMessage(messageId))?.assets?.map((one) => [one.id, one.caption]);

    const before = await db.replaceMessageAsset({
      messageId,
      assetId: originalId,
      replacementId: editedId,
      caption,
    });
    expect(await attached()).toEqual([[editedId, stored]]);
    // The answer of the swap includes the previous caption, without which "old" couldn't come
    // back.
    await db.undoReplaceMessageAsset({ messageId, editedId, originalId, ...before });
    expect(await attached()).toEqual([[originalId, "old"]]);
  },
);

test("the collection removes only old assets that nothing uses, and tries a failed file again", async () => {
  const { db, home, clock, send, asset, trash } = await openScene();
  const [attached, background, avatar, staged] = [await asset(), await asset(), await asset(), await asset()];
  const [ofDeleted, stubborn] = [await asset(), await asset()];
  await send("", { assetIds: [attached] });
  await db.deleteMessage({ messageId: await send("", { assetIds: [ofDeleted] }) });
  // Gives the deleted message's asset a text mark, so that its purge has a dependent row to remove
  // too.
  await db.assetTextMarks.toggle(ofDeleted, { start: 0, end: 1 }, "highlight", "text");
  await db.plan.setBackground(home, background);
  await db.plan.setAvatarImage(home, avatar);
  // A conversation in the trash still holds its attachment, background and avatar; all three must
  // survive the collection.
  await trash(home);
  // After the clock moves by the grace period, this asset's creation time equals the cutoff. The
  // comparison is strict, so it stays.
  const atCutoff = await asset();
  clock.advance(ORPHAN_GRACE_MS);

  const deleted: string[] = [];
  const collect = (failing?: string) =>
    collectOrphanAssets({
      assets: db.assets,
      now: clock.now,
      inUseElsewhere: async () => [staged],
      async deleteBytes({ id }: Asset) {
        if (id === failing) throw new Error("locked");
        deleted.push(id);
      },
    });
  // Two are collected, the deleted message's asset and the stubborn one, whose bytes can't be
  // deleted on this run.
  expect(await collect(stubborn)).toEqual({ collected: 2, purged: 1, failed: 1 });
  // A collected asset no longer reads as live, although its row remains for the next attempt.
  expect(await db.assets.getAsset(stubborn)).toBeNull();
  // Nothing new is collected, but the row left behind is found again and purged.
  expect(await collect()).toEqual({ collected: 0, purged: 1, failed: 0 });
  expect(deleted).toEqual([ofDeleted, stubborn]);
  expect(await db.assets.listCollected()).toEqual([]);

  // Neither of these is collected, so the purge must pass them over. Five live assets remain: the
  // attached one, background, avatar, staged and the one at the cutoff.
  await db.assets.purgeCollected([attached, atCutoff]);
  expect(await db.assets.usageByKind()).toMatchObject([{ count: 5 }]);
  expect(await db.assets.listConversationAssets(home)).toHaveLength(1);
});
