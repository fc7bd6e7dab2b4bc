/** The address of an asset's file, or null when the file is missing. Nothing imports files yet, so none exists. */
export function assetUriStandIn(_storageKey: string): string | null {
  return null;
}
