/**
 * Keeps announced texts in call order in one shared array.
 */
export const announceStandIn = { texts: [] as string[] };

export function announce(text: string): void {
  announceStandIn.texts.push(text);
}
