import { useState } from "react";
import { checkedAssetUri } from "@/media/files/assetFiles";
import { registerCandidate } from "@/media/import/registerImport";
import { MAX_DRAWN_PIXELS } from "@/platform/files/measureMedia";
import type { Asset, DatabaseClient } from "@/repositories/client";
import { alertFailure } from "@/shell/alertFailure";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { pictureTexts } from "@/strings/web/pictures";
import { type Veil, writeVeil } from "./veil";

export type BackgroundPhoto = Pick<Asset, "id" | "storageKey" | "width" | "height">;

/** A picture without a size is one that this browser couldn't read. */
export function isDrawable({ width, height }: BackgroundPhoto): boolean {
  return Boolean(width && height && width * height <= MAX_DRAWN_PIXELS);
}

/** Stores the photo and its veil and answers its address; null, with nothing changed, when it can't be shown. */
export async function applyBackground(
  { plan, events }: Pick<DatabaseClient, "events"> & { plan: Pick<DatabaseClient["plan"], "setBackground"> },
  conversationId: string,
  photo: BackgroundPhoto,
  veil: Veil,
): Promise<string | null> {
  // First, or a photo without a file would cost the conversation the background it has.
  const uri = isDrawable(photo) ? await checkedAssetUri(photo) : null;
  if (!uri) return null;
  await plan.setBackground(conversationId, photo.id);
  writeVeil(conversationId, veil, events);
  return uri;
}

const pickPhoto = async () => (await import("@/media/import/systemMedia")).pickBackgroundPhoto();

/** The photo that waits in the background sheet, and the ways into and out of it. */
export function useBackgroundChoice(
  conversationId: string,
  database: DatabaseClient,
  onApplied: (uri: string) => Promise<void>,
) {
  const { strings, tag } = useAppLanguage();
  const [backgroundPick, setBackgroundPick] = useState<BackgroundPhoto | null>(null);
  const fail = (error: unknown) => void alertFailure(error, strings.backgroundTitle, strings.nothingChanged);
  const refuse = (error?: unknown) =>
    void alertFailure(error, strings.backgroundTitle, pictureTexts(tag).cannotShow);

  const propose = (photo: BackgroundPhoto | null) =>
    photo && !isDrawable(photo) ? refuse() : setBackgroundPick(photo);

  return {
    backgroundPick,
    setBackgroundPick: propose,

    /** Opens the system's picker, then the sheet. Call it inside the tap. */
    chooseBackgroundPhoto(): void {
      pickPhoto()
        .then(
          async (picked) => picked && propose(await registerCandidate(database.assets, "media", picked)),
          refuse,
        )
        .catch(fail);
    },

    /** After a failure of the database the sheet stays, for another try. */
    async applyBackgroundPick(veil: Veil): Promise<void> {
      if (!backgroundPick) return;
      await applyBackground(database, conversationId, backgroundPick, veil).then(async (uri) => {
        if (uri) await onApplied(uri);
        else refuse();
        setBackgroundPick(null);
      }, fail);
    },
  };
}
