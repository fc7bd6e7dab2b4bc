/*
 * Shows one item enlarged over the grid, fading and growing in, and fading out again once
 * `leaving` is set. The thumbnail is drawn first and the full picture or video is laid over it
 * from a blob URL. The parent keeps the component mounted until `onLeft` reports that the fade-out
 * has ended.
 */
import { useEffect, useState } from "react";
import { animatedStyle, useAnimatedValue } from "@/design/animation/useAnimatedValue";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { durations, easeOut } from "@/design/timing";
import { useReduceMotion } from "@/design/useReduceMotion";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { createBlobUrl } from "@/platform/files/blobUrl";
import { mix } from "../morphGeometry";
import { PhotoThumbnail } from "../PhotoThumbnail";
import type { Preview } from "../usePreview";
import styles from "./gallery.module.css";

interface GalleryPeekProps {
  preview: Preview;
  leaving: boolean;
  /** It has faded out. */
  onLeft(): void;
}

function PeekVideo({ url }: { url: string }) {
  // The video stays transparent until it can play, so the thumbnail shows through. If it fails,
  // the spinner goes and the thumbnail remains.
  const [state, setState] = useState<"loading" | "playing" | "failed">("loading");
  return (
    <>
      {state === "loading" && <ActivityIndicator />}
      <video
        className={styles.full}
        style={{ opacity: state === "playing" ? 1 : 0 }}
        src={url}
        autoPlay
        muted
        loop
        playsInline
        disablePictureInPicture
        onCanPlay={() => setState("playing")}
        onError={() => setState("failed")}
      />
    </>
  );
}

/** An item enlarged over the grid while its tile is held. The tile has looked its file up, so it shows at once. */
export function GalleryPeek({ preview, leaving, onLeft }: GalleryPeekProps) {
  const { file, picture, width, height } = preview;
  // With reduced motion the change takes no time, but it still runs through the same animation,
  // whose end calls `onLeft`.
  const duration = useReduceMotion() ? 0 : durations.quick;
  const shown = useAnimatedValue(0);
  const left = useLatestCallback(onLeft);
  const [url, setUrl] = useState<string | null>(null);
  // A missing or zero size falls back to a square. The card takes the full available width from an
  // aspect of 0.8 upwards; a 9:16 picture gets 0.5625 * 1.25, about 70 percent of it, which keeps
  // tall pictures from growing too high.
  const aspect = width && height ? width / height : 1;

  useEffect(() => {
    // Without a small picture the file is too large to draw, or the browser can't read it.
    if (!picture) return;
    const made = createBlobUrl(file);
    setUrl(made);
    // A blob URL keeps its file's data reachable until it is revoked, so each one is released when
    // the file changes or the peek unmounts.
    return () => URL.revokeObjectURL(made);
  }, [file, picture]);
  useEffect(() => {
    // Only a completed fade-out reports back. The end of the fade-in is ruled out by `leaving`,
    // and an interrupted run by `finished`.
    shown.timing(leaving ? 0 : 1, { duration, easing: easeOut }, (finished) => finished && leaving && left());
  }, [shown, leaving, duration, left]);

  // Opacity and size follow the same value, with the card growing from 0.86 to its full size.
  return (
    <div
      ref={animatedStyle([shown], () => ({ opacity: shown.get(), "--grown": mix(0.86, 1, shown.get()) }))}
      className={styles.peek}
      aria-hidden
      data-testid="gallery-peek"
    >
      <div
        className={styles.card}
        style={{
          width: `calc((100% - 48px) * ${Math.min(1, aspect * 1.25)})`,
          aspectRatio: aspect,
          scale: "var(--grown)",
        }}
      >
        <PhotoThumbnail preview={preview} />
        {url &&
          (file.type.startsWith("video/") ? (
            <PeekVideo url={url} />
          ) : (
            <img className={styles.full} src={url} alt="" />
          ))}
      </div>
    </div>
  );
}
