/*
 * Deletes messages while the disk is reported first as not full and then as full, and watches
 * whose files are removed. Each asset but `own` has a different reason to stay.
 */
import { expect, test, vi } from "vitest";
import { isDiskFull } from "@/platform/storage/roomLeft";
import { openScene } from "@/testing/scenes";
import { freeFilesOnFullDisk } from "./maintenance";

vi.mock("@/platform/storage/roomLeft", () => ({ hasRoom: async () => true, isDiskFull: vi.fn() }));

test("only on a full disk do a deleted message's files go at once, and only those that nothing else uses", async () => {
  const { db, send, asset, conversation, trash } = await openScene();
  const [own, shared, trashed, inTray, later] = [
    await asset(),
    await asset(),
    await asset(),
    await asset(),
    await asset(),
  ];
  const gone: string[] = [];
  freeFilesOnFullDisk(db as never, async () => ({
    deleteAssetBytes: ({ id }) => void gone.push(id),
    clearLeftovers() {},
    // This one is in use outside the messages, which the database alone couldn't tell.
    assetIdsInUse: async () => [inTray],
  }));
  await send("", { assetIds: [shared] });
  const other = await conversation();
  await send("", { conversationId: other, assetIds: [trashed] });
  await trash(other);

  // The first deletion gets false and the later ones true.
  vi.mocked(isDiskFull).mockResolvedValueOnce(false).mockResolvedValue(true);
  await db.deleteMessage({ messageId: await send("", { assetIds: [later] }) });
  // Waits until the first deletion has used up the false answer; otherwise the second could
  // receive it.
  await expect.poll(() => isDiskFull).toHaveBeenCalledOnce();
  await db.deleteMessage({ messageId: await send("", { assetIds: [own, shared, trashed, inTray] }) });
  await expect.poll(() => db.assets.getAsset(own)).toBeNull();
  // `shared` is still in another message, `trashed` in a conversation that can come back, and
  // `later` lost its message while there was room.
  expect(gone).toEqual([own]);
});
