import { shareText } from "@/platform/share";

export type TextShareOutcome = "unsupported" | "shared" | "dismissed" | "failed";

/** Hands a text to the share sheet, or as a file to the downloads. Call it inside the press; it never rejects. */
export async function shareSystemText(text: string): Promise<TextShareOutcome> {
  if (text.trim() === "") return "unsupported";
  const outcome = await shareText(text);
  return outcome === "downloaded" ? "shared" : outcome;
}
