import { createStore, type WritableStore } from "@/lib/store";
import { renderAvatarSquare } from "@/media/editing/renderImage";
import { registerCandidate } from "@/media/import/registerImport";
import { type ImageFile, importEditedImage, pickAvatarSource } from "@/media/import/systemMedia";
import { MAX_DRAWN_PIXELS } from "@/platform/files/measureMedia";
import { releaseFile } from "@/platform/files/pageFiles";
import type { ConversationAvatar, DatabaseClient } from "@/repositories/client";
import { AVATAR_SIDE, type AvatarCrop, avatarCropRect, START_CROP } from "./avatarCrop";

/** A picked photo and the square of it that will become the avatar. */
export interface PendingPhoto {
  kind: "photo";
  photo: ImageFile;
  /** A store, so that a drag redraws nothing. */
  crop: WritableStore<AvatarCrop>;
}

/** Null when nothing was picked; it rejects what can't be drawn. Call it inside the tap. */
export async function pickAvatarPhoto(): Promise<PendingPhoto | null> {
  const photo = await pickAvatarSource();
  if (!photo) return null;
  if (photo.width * photo.height <= MAX_DRAWN_PIXELS)
    return { kind: "photo", photo, crop: createStore(START_CROP) };
  releaseFile(photo.uri);
  throw new Error("the picture is too large");
}

/** Cuts the square, imports it and makes it the conversation's avatar. Rejects when any of that fails. */
export async function storeAvatarPhoto(
  db: DatabaseClient,
  conversationId: string,
  { photo, crop }: PendingPhoto,
): Promise<ConversationAvatar | null> {
  const rect = avatarCropRect(photo.width, photo.height, crop.getSnapshot());
  const square = await renderAvatarSquare(photo, rect, AVATAR_SIDE);
  const candidate = await importEditedImage(square).finally(() => releaseFile(square.uri));
  const asset = await registerCandidate(db.assets, "media", candidate);
  if ((await db.plan.setAvatarImage(conversationId, asset.id)) !== "ok")
    throw new Error("the avatar was refused");
  return db.plan.avatar(conversationId);
}
