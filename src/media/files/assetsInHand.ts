const kept = new Set<string>();
const arriving = new Set<string>();

/**
 * Assets that somebody on this page still works with although neither the database nor a stored tray may say so: a
 * photo that is on its way into a tray, or that an Undo may bring back.
 */
export const assetsInHand = {
  /** Counts until the page ends. */
  note: (assetId: string): void => void kept.add(assetId),
  /** Counts until a stored tray names it. */
  noteArriving: (assetId: string): void => void arriving.add(assetId),
  arrived: (assetId: string): void => void arriving.delete(assetId),
  ids: (): string[] => [...kept, ...arriving],
};
