/**
 * Collects the opened addresses in call order, without opening any.
 */
export const fakeLinks = { opened: [] as string[] };

export function openWebAddress(address: string): void {
  fakeLinks.opened.push(address);
}
