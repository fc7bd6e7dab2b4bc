import { fileSystem } from "@/platform/files/pageFiles";
import type { Asset, AssetRegisterInput, AssetRepository } from "@/repositories/client";
import { type AssetSource, storageKeyOf } from "../files/assetPaths";
import { assetsInHand } from "../files/assetsInHand";
import type { ImportCandidate, ImportFile } from "./importOutcome";

export function kindOf({ mimeType, metadata }: Pick<ImportFile, "mimeType" | "metadata">): Asset["kind"] {
  if (mimeType === "image/gif") return "gif";
  const kinds = ["video", "image"] as const;
  return kinds.find((kind) => metadata?.type === kind || mimeType.startsWith(`${kind}/`)) ?? "file";
}

export function toRegisterInput(source: AssetSource, candidate: ImportCandidate): AssetRegisterInput {
  const { id, mimeType, displayName, size, importedAt, metadata } = candidate;
  return {
    kind: kindOf(candidate),
    mimeType,
    displayName,
    sizeBytes: size,
    width: metadata?.width || null,
    height: metadata?.height || null,
    durationMs: typeof metadata?.duration === "number" ? Math.round(metadata.duration) : null,
    storageKey: storageKeyOf(source, id),
    createdAt: importedAt,
  };
}

/**
 * Makes an import an asset that can be sent. A duplicate may turn out to be an asset that is collected
 * already, or whose files have just been deleted; then the file is imported anew.
 */
export async function registerCandidate(
  assets: Pick<AssetRepository, "registerAsset" | "getAsset">,
  source: AssetSource,
  candidate: ImportCandidate,
): Promise<Asset> {
  const asset = await assets.registerAsset(toRegisterInput(source, candidate));
  if (!candidate.importAgain) return asset;
  // Only a duplicate can belong to a conversation that is being erased.
  assetsInHand.noteArriving(asset.id);
  const isUsable =
    (await assets.getAsset(asset.id)) !== null && (await fileSystem.exists(candidate.localUri));
  return isUsable ? asset : registerCandidate(assets, source, await candidate.importAgain());
}

/** Gives an import that nobody took a row, so that it is collected like any unused asset. Never rejects. */
export async function registerAbandoned(
  assets: Pick<AssetRepository, "registerAsset">,
  source: AssetSource,
  candidate: ImportCandidate,
): Promise<void> {
  await assets.registerAsset(toRegisterInput(source, candidate)).catch(() => {});
}
