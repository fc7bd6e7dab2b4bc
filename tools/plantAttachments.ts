import { randomUUID } from "node:crypto";
import type { Page } from "playwright-core";
import type { Asset } from "@/repositories/client";

export interface PlantedFile {
  name: string;
  content: Uint8Array | string;
  kind?: Asset["kind"];
  mimeType?: string;
}

const SIZE = { width: 320, height: 240 };

/** A picture of one colour, or so many seconds of it as a video, made by the page's browser. */
export async function drawnMedia(page: Page, color: string, seconds = 0): Promise<PlantedFile> {
  const bytes = await page.evaluate(
    async ({ size, color, seconds }) => {
      const canvas = Object.assign(document.createElement("canvas"), size);
      const pen = Object.assign(canvas.getContext("2d") as CanvasRenderingContext2D, { fillStyle: color });
      pen.fillRect(0, 0, size.width, size.height);
      const blob = await new Promise<Blob | null>((resolve) => {
        if (seconds === 0) return canvas.toBlob(resolve);
        const recorder = new MediaRecorder(canvas.captureStream(), { mimeType: "video/webm" });
        const frames = setInterval(() => pen.fillRect(0, 0, size.width, size.height), 50);
        recorder.addEventListener("start", () => setTimeout(() => recorder.stop(), seconds * 1000));
        recorder.addEventListener("dataavailable", ({ data }) => {
          clearInterval(frames);
          resolve(data);
        });
        recorder.start();
      });
      return [...new Uint8Array(await (blob as Blob).arrayBuffer())];
    },
    { size: SIZE, color, seconds },
  );
  const content = Uint8Array.from(bytes);
  return seconds === 0
    ? { name: `${color}.png`, content, kind: "image", mimeType: "image/png" }
    : { name: `${color}.webm`, content, kind: "video", mimeType: "video/webm" };
}

/** Sends a file into the conversation on screen, past the import. The build must be instrumented. */
export async function sendAttachment(page: Page, file: PlantedFile, text = ""): Promise<void> {
  const { name, content, kind = "file", mimeType = "application/octet-stream" } = file;
  const source = kind === "file" ? "documents" : "media";
  const id = randomUUID();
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
      await writer.write(Uint8Array.from(atob(base64), (byte) => byte.charCodeAt(0)));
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
