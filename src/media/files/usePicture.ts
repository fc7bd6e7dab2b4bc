import { type RefObject, useEffect, useState } from "react";
import { createGeneration } from "@/lib/generation";
import { isInFrame } from "@/platform/measure";
import {
  choosePayload,
  choosePicture,
  decodesAtOnce,
  largePhoto,
  peekPicture,
  prepareThumbnail,
  type StoredPicture,
  trayPicture,
} from "./pictureChoice";
import type { ThumbnailQueue } from "./thumbnails";
import { useAssetUri } from "./useAssetUri";
import { useObjectUrl } from "./useObjectUrl";

export interface ShownPicture {
  /** Nothing while it is looked up; null when there is nothing to draw. */
  url: string | null | undefined;
  decoding: "sync" | "async";
  /** For the `<img>`: a thumbnail that fails gives way to the payload. */
  onError(): void;
}

/**
 * A stored picture for a small `<img>`. It asks for the thumbnail that a large photo lacks, and meanwhile shows the
 * photo itself, or nothing if it waits in a `queue`. There, what has its `box` in sight comes first.
 */
export function usePicture(
  picture: StoredPicture | null,
  queue: ThumbnailQueue | null = null,
  box?: RefObject<Element | null>,
): ShownPicture {
  const { storageKey = null, kind, width = null, height = null } = picture ?? {};
  const payload = useAssetUri(picture);
  const [chosen, setChosen] = useState<{ storageKey: string; uri: string | null } | null>(null);
  const [failed, setFailed] = useState<readonly string[]>([]);
  const peeked = picture && peekPicture(picture);
  const waits = queue !== null && picture !== null && largePhoto(picture) !== null;
  const known =
    chosen?.storageKey === storageKey ? chosen.uri : waits && peeked === payload ? undefined : peeked;
  const uri = payload && !failed.includes(payload) ? known : null;
  const url = useObjectUrl(uri ?? null);
  const thumbFailed = Boolean(uri && uri !== payload && (url === null || failed.includes(uri)));

  useEffect(() => {
    if (storageKey === null || payload === null) return;
    const asked = { storageKey, kind, width, height };
    const choices = createGeneration();
    const isCurrent = choices.next();
    async function choose() {
      const early = await trayPicture(asked.storageKey);
      // A message that is sent at once shows what the tray did, until the thumbnail is there.
      if (early && isCurrent()) setChosen({ storageKey: asked.storageKey, uri: early });
      if (early && queue === "tray") return;
      const choice = await choosePicture(asked);
      if (!isCurrent()) return;
      const photo = choice === payload && largePhoto(asked);
      const awaitedIn = early ? "tray" : queue;
      const asker = awaitedIn && {
        queue: awaitedIn,
        isAwaited: isCurrent,
        isInSight: () => isInFrame(box?.current),
      };
      const thumb = photo && prepareThumbnail(photo, asker);
      const uri = (asker && (await thumb)) || choice;
      if (isCurrent()) setChosen({ storageKey: asked.storageKey, uri });
    }
    void choose();
    return choices.cancel;
  }, [storageKey, kind, width, height, payload, queue, box]);

  useEffect(() => {
    if (!thumbFailed || storageKey === null) return;
    const choices = createGeneration();
    const isCurrent = choices.next();
    void choosePayload({ storageKey, width, height }).then(
      (choice) => isCurrent() && setChosen({ storageKey, uri: choice }),
    );
    return choices.cancel;
  }, [thumbFailed, storageKey, width, height]);

  return {
    url: uri === undefined || thumbFailed ? undefined : url,
    decoding: uri && decodesAtOnce(uri) ? "sync" : "async",
    onError: () => uri && setFailed([...failed, uri]),
  };
}
