/**
 * Holds one text in memory. While `denied` is set, a copy leaves it alone and answers false, and a
 * read gives "".
 */
export const fakeClipboard = { text: "", denied: false };

export async function copyText(text: string): Promise<boolean> {
  if (!fakeClipboard.denied) fakeClipboard.text = text;
  return !fakeClipboard.denied;
}

export async function readText(): Promise<string> {
  return fakeClipboard.denied ? "" : fakeClipboard.text;
}

export const isReadingBlocked = async (): Promise<boolean> => fakeClipboard.denied;
