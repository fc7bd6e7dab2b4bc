/*
 * Makes media in a browser page and sends files as attachments. photoFile and clipFile run a
 * helper in the page and bring its bytes to Node; sendAttachment takes such bytes back into the
 * page, stores them in the origin's private file system, registers a record and then sends a
 * message with the new asset's id. The page must show a conversation, as its id is the last part
 * of the address.
 */
import { randomUUID } from "node:crypto";
import type { JSHandle, Page } from "playwright-core";
import type { Asset } from "@/repositories/client";
import { drawPhoto, recordClip } from "@/testing/mediaFiles";

export interface PlantedFile {
  name: string;
  content: Uint8Array | string;
  kind?: Asset["kind"];
  mimeType?: string;
}

const SIZE = { width: 640, height: 360 };

/**
 * evaluate serialises its result, which a Blob wouldn't survive, so the bytes cross as plain
 * numbers.
 */
const bytesOf = async (blob: JSHandle<Blob>) =>
  Uint8Array.from(await blob.evaluate(async (content) => [...new Uint8Array(await content.arrayBuffer())]));

export async function photoFile(page: Page, hue: number): Promise<PlantedFile> {
  const content = await bytesOf(await page.evaluateHandle(drawPhoto, { ...SIZE, hue }));
  return { name: "Photo.jpg", content, kind: "image", mimeType: "image/jpeg" };
}

export async function clipFile(page: Page): Promise<PlantedFile> {
  const content = await bytesOf(await page.evaluateHandle(recordClip));
  return { name: "Clip.webm", content, kind: "video", mimeType: "video/webm" };
}

/** Sends a file into the conversation on screen, past the import. The build must be instrumented. */
export async function sendAttachment(page: Page, file: PlantedFile, text = ""): Promise<void> {
  const { name, content, kind = "file", mimeType = "application/octet-stream" } = file;
  const source = kind === "file" ? "documents" : "media";
  const id = randomUUID();
  // The key is "d-" and the id for a plain file, "m-" and the id for other kinds; the same id
  // names the folder below.
  const record = {
    kind,
    mimeType,
    displayName: name,
    sizeBytes: Math.max(content.length, 1),
    storageKey: `${source[0]}-${id}`,
    ...(kind === "file" ? {} : SIZE),
  };
  await page.evaluate(
    async ({ folders, base64, record, text }) => {
      let folder = await navigator.storage.getDirectory();
      for (const name of folders) folder = await folder.getDirectoryHandle(name, { create: true });
      const writer = await (await folder.getFileHandle("payload", { create: true })).createWritable();
      // atob gives one character for each byte, so its code is the byte's value.
      await writer.write(Uint8Array.from(atob(base64), (byte) => byte.charCodeAt(0)));
      // The written bytes reach the file only on close, so this precedes the record.
      await writer.close();
      const asset = await orvelline.db.assets.registerAsset(record);
      const conversationId = location.pathname.split("/").at(-1) as string;
      await orvelline.db.sendMessage({ conversationId, text, assetIds: [asset.id] });
    },
    {
      folders: ["documents", "orvelline", "imports", source, id],
      base64: Buffer.from(content).toString("base64"),
      record,
      text,
    },
  );
}
