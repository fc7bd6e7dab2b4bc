/*
 * Passes an attachment to the system, to share it or to save it as a file, and tells the user when
 * that didn't work.
 */
import type { Asset } from "@/repositories/client";
import { currentAppLanguage } from "@/strings/language";
import { ensureNamedAssetFile } from "../files/assetFiles";
import { saveAssetToFiles, shareSystemFile } from "../share/systemShare";
import { showFailure } from "./showFailure";

/** Hands the attachment to another app under its own name. */
export async function shareAsset(asset: Asset): Promise<void> {
  // Without a file there is nothing to share: `outcome` is then falsy too, and the text below says
  // that the attachment is unavailable. A share that ends as "closed" stays silent.
  const uri = await ensureNamedAssetFile(asset);
  const outcome = uri && (await shareSystemFile(uri, { mimeType: asset.mimeType }));
  if (outcome === "closed") return;
  const { strings } = currentAppLanguage();
  showFailure(uri ? strings.shareFailed : strings.attachmentUnavailable);
}

export async function saveAsset(asset: Asset): Promise<void> {
  if ((await saveAssetToFiles(asset)) !== "failed") return;
  const { strings } = currentAppLanguage();
  showFailure(strings.saveToFiles, strings.saveToFilesFailed);
}
