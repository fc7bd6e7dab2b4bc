import { timelineBenchmarkEnabled } from "@/platform/developmentSettings";
import { fileUri } from "@/platform/files/addresses";
import { importsRootDirectory } from "@/platform/storage/storageDirectories";

/** The folder of an asset's directory: pictures and videos, or every other file. */
export type AssetSource = "media" | "documents";

export const ASSET_SOURCES: readonly AssetSource[] = ["media", "documents"];

export const PAYLOAD = "payload";
export const RECEIPT = "receipt.json";

const KEY_PREFIXES = { media: "m-", documents: "d-" };

export const isAssetId = (text: string): boolean => /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/.test(text);

export const storageKeyOf = (source: AssetSource, id: string): string => KEY_PREFIXES[source] + id;

export function parseStorageKey(key: string): { source: AssetSource; id: string } | null {
  const source = ASSET_SOURCES.find((each) => key.startsWith(KEY_PREFIXES[each]));
  const id = key.slice(2);
  return source && isAssetId(id) ? { source, id } : null;
}

/**
 * Equal bytes share one directory, and a database deletes those that it no longer uses. So the benchmark's
 * database has files of its own. Only the page knows of the switch: a worker always answers the notebook's.
 */
const ROOT_SUFFIX = timelineBenchmarkEnabled ? "-timeline-benchmark" : "";

export const sourceDirectoryUri = (source: AssetSource): string =>
  fileUri(importsRootDirectory() + ROOT_SUFFIX, source);

export const assetDirectoryUri = (source: AssetSource, id: string): string =>
  fileUri(sourceDirectoryUri(source), id);

export const payloadUri = (source: AssetSource, id: string): string =>
  fileUri(assetDirectoryUri(source, id), PAYLOAD);

/** Null for a key that doesn't parse. */
export function directoryOfKey(storageKey: string): string | null {
  const place = parseStorageKey(storageKey);
  return place && assetDirectoryUri(place.source, place.id);
}
