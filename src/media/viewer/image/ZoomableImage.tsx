import { useEffect, useState } from "react";
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { attachmentLabel } from "@/message/attachmentFacts";
import { systemTimers } from "@/platform/timers";
import { reduceMotion } from "@/platform/window";
import type { Asset } from "@/repositories/client";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { viewerTexts } from "@/strings/web/viewer";
import { choosePayload } from "../../files/pictureChoice";
import { thumbnailWanted } from "../../files/thumbnails";
import { useAssetUri } from "../../files/useAssetUri";
import { useObjectUrl } from "../../files/useObjectUrl";
import { usePicture } from "../../files/usePicture";
import { PageNotice } from "../PageNotice";
import styles from "./ZoomableImage.module.css";
import { createZoom, type ZoomHost } from "./zoom";
import { attachZoomGestures } from "./zoomGestures";

/** Whoever leafs on sooner sees only thumbnails: originals of many megapixels would stop the app. */
const REST_MS = 1000;
/** The same for a page that is still empty. */
const EMPTY_REST_MS = 600;

/** All must keep their identity. They are called in the middle of gestures, so none should cause a draw. */
export type ZoomReports = Pick<ZoomHost, "onZoomedChange" | "onDismissProgress" | "onDismiss"> & {
  /** A tap that no second one follows. */
  onTap?: () => void;
};

/** Makes the picture in the box answer gestures. Returns a function that ends that and leaves the picture at rest. */
function attachZoom(box: HTMLElement, reports: ZoomReports, onZoomed: () => void): () => void {
  const picture = box.firstElementChild as HTMLElement;
  const image = picture.firstElementChild as HTMLImageElement;
  const zoom = createZoom({
    ...reports,
    onZoomedChange(zoomed) {
      if (zoomed) onZoomed();
      reports.onZoomedChange(zoomed);
    },
    box: () => ({ width: box.clientWidth, height: box.clientHeight }),
    // 1 × 1 until it has loaded.
    picture: () => ({ width: image.naturalWidth || 1, height: image.naturalHeight || 1 }),
    reducesMotion: reduceMotion.getSnapshot,
  });
  const { scale, x, y, dragY } = zoom.values;
  const stopDrawing = animatedStyle([scale, x, y, dragY], () => ({
    transform: `translate(${x.get()}px, ${y.get() + dragY.get()}px) scale(${scale.get()})`,
  }))(picture);
  return together(attachZoomGestures(box, zoom, reports.onTap), () => {
    stopDrawing?.();
    picture.style.removeProperty("transform");
    reports.onZoomedChange(false);
  });
}

interface ZoomableImageProps {
  /** Give each asset a page of its own. */
  asset: Asset;
  /** The attachments of its message. */
  among: readonly Asset[];
  /** This is the page on screen. */
  active: boolean;
  reports: ZoomReports;
}

/** The URL of the photo itself; nothing until it is wanted, nor for a picture that is never drawn by a thumbnail. */
function useOriginal(asset: Asset, wanted: boolean): string | null | undefined {
  const [uri, setUri] = useState<string | null>(null);
  const needed = wanted && thumbnailWanted(asset);
  useEffect(() => {
    if (needed) void choosePayload(asset).then(setUri);
  }, [asset, needed]);
  return useObjectUrl(uri);
}

/**
 * A photo or GIF that fills its page: pinch or tap twice to zoom, drag up or down to put it away. A large photo
 * shows its thumbnail, and itself over that once somebody looks at it.
 */
export function ZoomableImage({ asset, among, active, reports }: ZoomableImageProps) {
  const { strings } = useAppLanguage();
  const { cannotDecode } = useWebTexts(viewerTexts);
  const exists = useAssetUri(asset) !== null;
  const [opened] = useState(active);
  const [lookedAt, setLookedAt] = useState(false);
  const { url, decoding, onError } = usePicture(asset, opened || lookedAt ? null : "page");
  const original = useOriginal(asset, lookedAt);
  const [box, setBox] = useState<HTMLElement | null>(null);
  // React may draw once more for a value that it already has, and that would be in the middle of a pinch.
  const look = useLatestCallback(() => lookedAt || setLookedAt(true));
  useEffect(() => {
    return box && active ? attachZoom(box, reports, look) : undefined;
  }, [box, active, reports, look]);
  const restMs = url ? REST_MS : EMPTY_REST_MS;
  useEffect(() => {
    return active ? systemTimers.after(restMs, look) : undefined;
  }, [active, restMs, look]);

  if (!exists) return <PageNotice text={strings.attachmentUnavailable} />;
  if (url === null) return <PageNotice text={cannotDecode} />;
  return (
    <div ref={setBox} className={styles.box} data-testid="zoomable-image">
      <div className={styles.picture}>
        {/* Also while there is nothing to show: the page answers gestures from the start. */}
        <img
          src={url}
          // Without the caption, which stands in words below, and may have changed since.
          alt={attachmentLabel({ ...asset, caption: undefined }, strings, among)}
          hidden={!url}
          decoding={decoding}
          onError={onError}
        />
        {/* Never in place of the thumbnail: until it is decoded, nothing of it is drawn. */}
        {original && original !== url && <img src={original} alt="" decoding="async" />}
      </div>
    </div>
  );
}
