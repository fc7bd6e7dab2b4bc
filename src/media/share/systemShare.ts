import { supportsNativeSystemCapability } from "@/platform/build";
import { shareFile, shareText } from "@/platform/share";

export type TextShareOutcome = "unsupported" | "shared" | "dismissed" | "failed";
/** "closed" doesn't tell whether the person shared the file or thought better of it. */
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

/** Hands a file to the share sheet, or to the downloads where no sheet takes it. It never rejects. */
export async function shareSystemFile(file: File, options: { mimeType: string }): Promise<FileShareOutcome> {
  if (!fileShareAvailable()) return "unsupported";
  const outcome = await shareFile(new File([file], file.name, { type: options.mimeType }));
  return outcome === "failed" ? "failed" : "closed";
}
