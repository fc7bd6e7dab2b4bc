import { useEffect, useState } from "react";
import { animatedStyle } from "@/design/animation/useAnimatedValue";
import { together } from "@/lib/listen";
import { attachmentLabel } from "@/message/attachmentFacts";
import { reduceMotion } from "@/platform/window";
import type { Asset } from "@/repositories/client";
import { useAppLanguage, useWebTexts } from "@/strings/useAppLanguage";
import { viewerTexts } from "@/strings/web/viewer";
import { choosePayload } from "../../files/pictureChoice";
import { useAssetUri } from "../../files/useAssetUri";
import { useObjectUrl } from "../../files/useObjectUrl";
import { PageNotice } from "../PageNotice";
import styles from "./ZoomableImage.module.css";
import { createZoom, type ZoomHost } from "./zoom";
import { attachZoomGestures } from "./zoomGestures";

/** All must keep their identity. They are called in the middle of gestures, so none should cause a draw. */
export type ZoomReports = Pick<ZoomHost, "onZoomedChange" | "onDismissProgress" | "onDismiss"> & {
  /** A tap that no second one follows. */
  onTap?: () => void;
};

/** Makes the picture in the box answer gestures. Returns a function that ends that and leaves the picture at rest. */
function attachZoom(box: HTMLElement, reports: ZoomReports): () => void {
  const picture = box.querySelector("img") as HTMLImageElement;
  const zoom = createZoom({
    ...reports,
    box: () => ({ width: box.clientWidth, height: box.clientHeight }),
    // 1 × 1 until it has loaded.
    picture: () => ({ width: picture.naturalWidth || 1, height: picture.naturalHeight || 1 }),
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
  /** This is the page on screen. */
  active: boolean;
  reports: ZoomReports;
}

/** A photo or GIF that fills its page: pinch or tap twice to zoom, drag up or down to put it away. */
export function ZoomableImage({ asset, active, reports }: ZoomableImageProps) {
  const { strings } = useAppLanguage();
  const { cannotDecode } = useWebTexts(viewerTexts);
  const exists = useAssetUri(asset) !== null;
  /** Null for a picture too large to be drawn. */
  const [uri, setUri] = useState<string | null>();
  useEffect(() => void choosePayload(asset).then(setUri), [asset]);
  const url = useObjectUrl(uri ?? null, asset.mimeType);
  const [box, setBox] = useState<HTMLElement | null>(null);
  const [failed, setFailed] = useState(false);
  useEffect(() => (box && active ? attachZoom(box, reports) : undefined), [box, active, reports]);

  if (!exists) return <PageNotice text={strings.attachmentUnavailable} />;
  if (failed || uri === null) return <PageNotice text={cannotDecode} />;
  if (!url) return null;
  return (
    <div ref={setBox} className={styles.box} data-testid="zoomable-image">
      <img
        className={styles.picture}
        src={url}
        alt={attachmentLabel(asset, strings)}
        decoding="async"
        onError={() => setFailed(true)}
      />
    </div>
  );
}
