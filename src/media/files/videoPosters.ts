/*
 * Takes an early frame of a video as a poster and keeps it in a map that the whole module shares,
 * so a poster outlives the component that asked for it. The hook first gets the asset's file and
 * passes its address to `videoPoster`, which makes a poster only for an address the map lacks. The
 * result goes into the map and then into the hook's state, next to the storage key it belongs to.
 */
import { useEffect, useState } from "react";
import { createGeneration } from "@/lib/generation";
import { withVideoPlayer } from "@/platform/files/measureMedia";
import { readFile } from "@/platform/files/pageFiles";
import { videoFrame, whenReady } from "@/platform/files/videoFrames";
import { ensureNamedAssetFile, namedAssetUri, type StoredAsset } from "./assetFiles";
import type { NamedAsset } from "./assetNames";
import { createJobChain } from "./jobChain";

const FRAME_SECONDS = 0.3;
const MAX_WIDTH = 480;

/** By the video's address. Null is an answer too: a video that gave no poster isn't tried again. */
const posters = new Map<string, string | null>();
const jobs = createJobChain<string>();

async function makePoster(uri: string, mimeType?: string): Promise<string | null> {
  const file = await readFile(uri, mimeType);
  if (!file) return null;
  return withVideoPlayer(file, async (player) =>
    (await whenReady(player)) ? videoFrame(player, FRAME_SECONDS, MAX_WIDTH) : null,
  );
}

/** An early frame as the source of an `<img>`, made one video at a time and kept in memory. Never rejects. */
export async function videoPoster(uri: string, mimeType?: string): Promise<string | null> {
  // The entry is set only after the job ends, so calls made meanwhile still find none; they reach
  // the job chain under the same key, the address.
  if (!posters.has(uri)) posters.set(uri, await jobs.run(uri, () => makePoster(uri, mimeType)));
  return cachedVideoPoster(uri);
}

/**
 * Null has two meanings here: no poster was made yet, or the video gave none. Only `posters.has`
 * tells them apart.
 */
export const cachedVideoPoster = (uri: string): string | null => posters.get(uri) ?? null;

export const posterBytes = (): number =>
  [...posters.values()].reduce((sum, poster) => sum + (poster?.length ?? 0), 0);

export const clearPosters = (): void => posters.clear();

export function useVideoPoster(asset: StoredAsset & NamedAsset, enabled: boolean): string | null {
  const { storageKey, displayName, mimeType, kind } = asset;
  const [kept, setKept] = useState<{ storageKey: string; poster: string | null } | null>(null);
  useEffect(() => {
    if (!enabled) return;
    const requests = createGeneration();
    const isCurrent = requests.next();
    // `isCurrent` is asked twice: before the poster is begun, so that an outdated request starts
    // no video work, and again before the state is set.
    void ensureNamedAssetFile({ storageKey, displayName, mimeType, kind })
      .then((uri) => (uri && isCurrent() ? videoPoster(uri, mimeType) : null))
      .then((poster) => isCurrent() && setKept({ storageKey, poster }));
    return requests.cancel;
  }, [enabled, storageKey, displayName, mimeType, kind]);
  if (!enabled) return null;
  return kept?.storageKey === storageKey ? kept.poster : cachedVideoPoster(namedAssetUri(asset) ?? "");
}
