/**
 * Opens nothing: each address is added to a shared array.
 */
export const linksStandIn = { opened: [] as string[] };

export function openWebAddress(address: string): void {
  linksStandIn.opened.push(address);
}
