const ids = new Set<string>();

/**
 * Assets that somebody on this page still works with although neither the database nor a stored tray may say so: a
 * photo that is on its way into a tray, or that an Undo may bring back. What is noted here counts until the page ends.
 */
export const assetsInHand = {
  note: (assetId: string): void => void ids.add(assetId),
  ids: (): string[] => [...ids],
};
