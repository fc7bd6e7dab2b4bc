import type { Page } from "playwright-core";

export const FAMILY_TITLE = "We 👨‍👩‍👧 travel";

/** Outside the test runner, the loader wraps each named function in this call, also those sent into a page. */
export const NAMED_FUNCTIONS = "void (globalThis.__name = (named) => named)";

// The next two refer to nothing outside themselves, so that they can be sent into the page of an instrumented build.

/** A conversation with a little of everything that a copy must carry. */
export async function writeEverything(title: string): Promise<void> {
  const { db } = orvelline;
  async function picture(displayName: string, color: string) {
    const canvas = new OffscreenCanvas(64, 48);
    Object.assign(canvas.getContext("2d") ?? {}, { fillStyle: color });
    canvas.getContext("2d")?.fillRect(0, 0, 64, 48);
    const payload = await canvas.convertToBlob();
    const id = crypto.randomUUID();
    const [facts, size] = [
      { displayName, mimeType: "image/png" },
      { width: 64, height: 48 },
    ];
    const receipt = JSON.stringify({
      version: 1,
      kind: "local-media-import",
      id,
      ...facts,
      size: payload.size,
      importedAt: 1,
      fingerprint: id.replaceAll("-", ""),
      metadata: { type: "image", ...size },
    });
    let directory = await navigator.storage.getDirectory();
    for (const name of ["documents", "orvelline", "imports", "media", id])
      directory = await directory.getDirectoryHandle(name, { create: true });
    for (const [name, content] of Object.entries({ payload, "receipt.json": receipt })) {
      const stream = await (await directory.getFileHandle(name, { create: true })).createWritable();
      await stream.write(content);
      await stream.close();
    }
    const input = { ...facts, ...size, sizeBytes: payload.size, storageKey: `m-${id}` };
    return (await db.assets.registerAsset({ ...input, kind: "image" })).id;
  }

  const { id: conversationId } = await db.conversations.createConversation({ title });
  const send = async (text: string, more = {}) =>
    (await db.sendMessage({ conversationId, text, ...more })).id;
  const heading = await send("# Lisbon");
  await send("By night train", {
    replyToMessageId: heading,
    assetIds: [await picture("tram\u200d.png.lnk", "gold")],
  });
  await db.mergeMessages({
    conversationId,
    sourceMessageIds: [await send("one"), await send("two")],
    text: "one, two",
  });
  await db.plan.saveMentions(await send("@Lisbon again"), [
    { start: 0, end: 7, targetMessageId: heading, label: "Lisbon" },
  ]);
  const tag = await db.plan.createTag("Journeys", "ink");
  if (typeof tag === "string") throw new Error(tag);
  await db.plan.toggleTag(conversationId, tag.id);
  await db.plan.setAvatarImage(conversationId, await picture("avatar.png", "teal"));
  await db.plan.setBackground(conversationId, await picture(`${"背".repeat(90)}.png`, "linen"));
}

/** Every row of a snapshot, and the bytes of each asset's two files. */
export async function readEverything() {
  const { tables } = await orvelline.db.portable.exportSnapshot();
  const files: number[][] = [];
  for (const { storage_key } of tables.assets) {
    let directory = await navigator.storage.getDirectory();
    for (const name of ["documents", "orvelline", "imports", "media", String(storage_key).slice(2)])
      directory = await directory.getDirectoryHandle(name);
    for (const name of ["payload", "receipt.json"]) {
      const file = await (await directory.getFileHandle(name)).getFile();
      files.push([...new Uint8Array(await file.arrayBuffer())]);
    }
  }
  return { tables, files };
}

/** From the home. */
export async function openStoragePanel(page: Page): Promise<void> {
  await page.getByTestId("open-profile-sidebar").click();
  await page.getByTestId("profile-section-storage").click();
}

/** Answers the question before a restore, and waits for the app's new start. */
export async function confirmRestore(page: Page): Promise<void> {
  const button = page.getByRole("alertdialog").getByRole("button", { name: "Restore" });
  await Promise.all([page.waitForEvent("load"), button.click()]);
  await page.getByTestId("home-conversation-list").waitFor();
}
