import { createSignal } from "@/lib/listen";
import { fileUri, namedCopyUri, storedUri } from "@/platform/files/addresses";
import { fileSystem, readFile } from "@/platform/files/pageFiles";
import { removeAssetFiles } from "./assetCommit";
import { assetFileName, type NamedAsset } from "./assetNames";
import { directoryOfKey, PAYLOAD, parseStorageKey } from "./assetPaths";

/** Of an asset, its files need only the key. */
export interface StoredAsset {
  storageKey: string;
}

/** Listing every asset would slow the start, so a payload counts as there until a look-up has failed. */
const missingPayloads = new Set<string>();
const changes = createSignal();

/** Notifies when `assetUri` may answer differently. */
export const onPayloadPresence = changes.subscribe;

/** Records how the look-up of an address went. Only payloads and their named copies are of interest. */
export function noteLookUp(uri: string, found: boolean): void {
  const payload = storedUri(uri);
  if (!payload.endsWith(`/${PAYLOAD}`) || missingPayloads.has(payload) !== found) return;
  if (found) missingPayloads.delete(payload);
  else missingPayloads.add(payload);
  changes.emit();
}

function payloadOf({ storageKey }: StoredAsset): string | null {
  const directory = directoryOfKey(storageKey);
  return directory && fileUri(directory, PAYLOAD);
}

/** The payload's address, for drawing; null for a bad key or a file that is known to be missing. */
export function assetUri(asset: StoredAsset): string | null {
  const uri = payloadOf(asset);
  return uri && !missingPayloads.has(uri) ? uri : null;
}

/** The same after a look at the disk, for whoever acts on the answer. Never rejects. */
export async function checkedAssetUri(asset: StoredAsset): Promise<string | null> {
  const uri = payloadOf(asset);
  if (uri) noteLookUp(uri, (await readFile(uri)) !== null);
  return assetUri(asset);
}

/** The address under which the payload is read with its human name, whether or not it is there. */
export function namedAssetUri(asset: StoredAsset & NamedAsset): string | null {
  const directory = directoryOfKey(asset.storageKey);
  return directory && namedCopyUri(directory, assetFileName(asset));
}

/** The same after a look at the disk: null when the payload is missing. Never rejects. */
export async function ensureNamedAssetFile(asset: StoredAsset & NamedAsset): Promise<string | null> {
  return (await checkedAssetUri(asset)) && namedAssetUri(asset);
}

/** Removes all of the asset's files, and rejects when it can't. */
export async function deleteAssetBytes(asset: StoredAsset): Promise<void> {
  const place = parseStorageKey(asset.storageKey);
  if (!place) return;
  await removeAssetFiles(fileSystem, place.source, place.id);
  await checkedAssetUri(asset);
}
