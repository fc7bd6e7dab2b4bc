import { optionalModule } from "@/platform/modules";

function translationSheet(): ((text: string) => unknown) | null {
  const { translation, presentTranslation: present } = optionalModule("OrvellineClipboard") ?? {};
  return translation === true && typeof present === "function" ? (text) => present(text) : null;
}

/** Asked anew every time. */
export const translationAvailable = (): boolean => translationSheet() !== null;

/** Hands the text to the system's translation sheet, where there is one. Never rejects. */
export async function presentTranslation(text: string): Promise<void> {
  try {
    if (text.trim()) await translationSheet()?.(text.trim());
  } catch {
    // The sheet is the system's, and the text is still in the field.
  }
}
