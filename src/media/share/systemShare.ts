import { supportsNativeSystemCapability } from "@/platform/build";
import { readFile } from "@/platform/files/pageFiles";
import { saveFile, shareFile, shareText } from "@/platform/share";
import type { Asset } from "@/repositories/client";
import { ensureNamedAssetFile } from "../files/assetFiles";

export type TextShareOutcome = "unsupported" | "shared" | "dismissed" | "failed";
/** After "closed" the person may have shared the file or not. */
export type FileShareOutcome = "unsupported" | "closed" | "failed";

/** Hands a text to the share sheet, or as a file to the downloads. Call it inside the press; it never rejects. */
export async function shareSystemText(text: string): Promise<TextShareOutcome> {
  if (text.trim() === "") return "unsupported";
  const outcome = await shareText(text);
  return outcome === "downloaded" ? "shared" : outcome;
}

export function fileShareAvailable(): boolean {
  return supportsNativeSystemCapability("share-outbound");
}

/**
 * Hands a file, or the one at a "file://" address, to the share sheet, or to the downloads where no sheet takes
 * it. It never rejects.
 */
export async function shareSystemFile(
  source: File | string,
  options: { mimeType: string },
): Promise<FileShareOutcome> {
  if (!fileShareAvailable() || (typeof source === "string" && !source.startsWith("file://")))
    return "unsupported";
  const file = typeof source === "string" ? await readFile(source) : source;
  if (!file) return "failed";
  const outcome = await shareFile(new File([file], file.name, { type: options.mimeType }));
  return outcome === "failed" ? "failed" : "closed";
}

/**
 * Hands a copy of the attachment to the browser's downloads, which ask for a place or have their own, or to the
 * share sheet where an app has no downloads.
 */
export async function saveAssetToFiles(asset: Asset): Promise<"saved" | "dismissed" | "failed"> {
  const uri = await ensureNamedAssetFile(asset);
  // Of a type that no browser would show in place of saving it.
  const file = uri && (await readFile(uri, "application/octet-stream"));
  if (!file) return "failed";
  const outcome = await saveFile(file);
  return outcome === "shared" || outcome === "downloaded" ? "saved" : outcome;
}
