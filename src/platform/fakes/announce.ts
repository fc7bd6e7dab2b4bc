/**
 * Collects announced texts in call order for a test to read.
 */
export const fakeAnnounce = { texts: [] as string[] };

export function announce(text: string): void {
  fakeAnnounce.texts.push(text);
}
