import type { AssetSource } from "@/media/files/assetPaths";
import type { ImportCandidate } from "@/media/import/importOutcome";
import { registerCandidate } from "@/media/import/registerImport";
import { attachmentTray } from "@/media/tray/attachmentTray";
import { showAlert } from "@/platform/alert";
import { whenLoaded } from "@/platform/lazyCode";
import type { AssetRepository } from "@/repositories/client";
import { appLanguage } from "@/strings/language";

export interface TrayTarget {
  assets: Pick<AssetRepository, "registerAsset" | "getAsset">;
  conversationId: string;
}

function alertNotSaved(source: AssetSource, why: "mediaCopyFailed" | "filesCopyFailed" | "mediaInvalid") {
  const { strings } = appLanguage.getSnapshot();
  showAlert(source === "media" ? strings.media : strings.files, strings[why]);
}

/**
 * Registers imports and puts them into the tray, in their order. One that fails or finds no room doesn't stop
 * the others, and is reported; `leftOut` counts those that weren't even imported for want of room.
 */
export async function takeIntoTray(
  { assets, conversationId }: TrayTarget,
  source: AssetSource,
  candidates: readonly ImportCandidate[],
  leftOut = 0,
): Promise<void> {
  let failed = false;
  let foundNoRoom = leftOut > 0;
  for (const candidate of candidates) {
    const asset = await registerCandidate(assets, source, candidate).catch(() => null);
    if (asset) attachmentTray.add(conversationId, [asset]);
    if (!asset) failed = true;
    else if (!attachmentTray.get(conversationId).some(({ id }) => id === asset.id)) foundNoRoom = true;
  }
  if (failed) alertNotSaved(source, source === "media" ? "mediaCopyFailed" : "filesCopyFailed");
  else if (foundNoRoom) showAlert(appLanguage.getSnapshot().strings.galleryTrayFull);
}

/** Imports a pasted picture into the tray. Never rejects. */
export async function pasteIntoTray(target: TrayTarget, picture: Blob): Promise<void> {
  try {
    const { importSharedMedia, mediaResolver } = await whenLoaded(import("@/media/import/systemMedia"));
    const name = `pasted.${picture.type === "image/jpeg" ? "jpg" : picture.type.replace("image/", "")}`;
    const { uri, width, height, release } = await mediaResolver(picture, name)();
    const pasted = { uri, name, mimeType: picture.type, size: picture.size, width, height };
    const candidate = await importSharedMedia(pasted).finally(release);
    if (candidate) await takeIntoTray(target, "media", [candidate]);
    else alertNotSaved("media", "mediaInvalid");
  } catch {
    alertNotSaved("media", "mediaCopyFailed");
  }
}
