/*
 * Makes test files in the browser and puts them into a conversation through the controls on
 * screen. The makers run a drawing or recording function in the page and bring its bytes back as a
 * TestFile, whose mediaType later decides which tool of the menu takes it. Sending rests on
 * attaching, and attaching on picking, so a conversation must already be open.
 */
import type { JSHandle, Page } from "playwright-core";
import { drawPhoto, recordClip } from "@/testing/mediaFiles";

export interface TestFile {
  name: string;
  content: Uint8Array | string;
  /** Given for a photo or a video. */
  mediaType?: string;
}

/**
 * The Blob stays in the page. Its bytes cross over as a plain array of numbers and become a
 * Uint8Array again here.
 */
const bytesOf = async (blob: JSHandle<Blob>) =>
  Uint8Array.from(await blob.evaluate(async (content) => [...new Uint8Array(await content.arrayBuffer())]));

export async function photoFile(page: Page, hue: number): Promise<TestFile> {
  const content = await bytesOf(await page.evaluateHandle(drawPhoto, { width: 640, height: 360, hue }));
  return { name: "Photo.jpg", content, mediaType: "image/jpeg" };
}

export async function clipFile(page: Page, tenthsOfSecond?: number): Promise<TestFile> {
  const content = await bytesOf(await page.evaluateHandle(recordClip, tenthsOfSecond));
  return { name: "Clip.webm", content, mediaType: "video/webm" };
}

/** Picks the file through the "+" menu of the conversation on screen. */
export async function pickFile(page: Page, { name, content, mediaType }: TestFile): Promise<void> {
  await page.getByTestId("composer-tools-trigger").click();
  const tool = page.getByTestId(`composer-tools-tool-${mediaType ? "photos" : "files"}`);
  // Listens before it clicks, or a chooser that opens at once would be missed.
  const [chooser] = await Promise.all([page.waitForEvent("filechooser"), tool.click()]);
  await chooser.setFiles({ name, mimeType: mediaType ?? "", buffer: Buffer.from(content) });
}

/** Picks the file, and waits until it is in the tray. */
export async function attachFile(page: Page, file: TestFile): Promise<void> {
  const tiles = page.getByTestId("tray-tile");
  // Counted before the pick: with two tiles there, the new one is nth(2), since nth counts from
  // zero.
  const before = await tiles.count();
  await pickFile(page, file);
  await tiles.nth(before).waitFor();
}

export async function sendAttachment(page: Page, file: TestFile, text = ""): Promise<void> {
  await attachFile(page, file);
  await page.getByTestId("composer-input").click();
  await page.keyboard.insertText(text);
  await page.getByTestId("composer-send").click();
  await page.getByTestId("tray-tile").waitFor({ state: "detached" });
}
