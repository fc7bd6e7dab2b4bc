import { type RefObject, useLayoutEffect, useRef, useState } from "react";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Text } from "@/design/Text";
import { formatDuration, MEDIA_CHIP_INSET } from "@/message/attachmentFacts";
import { drawFirstFrame } from "@/platform/images";
import type { Asset } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { useAssetUri } from "../files/useAssetUri";
import { usePicture } from "../files/usePicture";
import { useVideoPoster } from "../files/videoPosters";
import { usePipAssetId } from "../viewer/contexts";
import styles from "./MediaFace.module.css";
import { borderRadius, type Radii } from "./mediaGrid";

/** The least widths at which a face has room for these texts. */
const UNAVAILABLE_TEXT_FROM = 72;
const PIP_TEXT_FROM = 96;
const STILL_EDGE = 720;

export interface MediaFaceProps {
  asset: Omit<Asset, "caption">;
  width: number;
  height: number;
  radii: Radii;
  /** The diameter of a video's play mark. */
  mark?: number;
  /** Shows how long a video is. */
  duration?: boolean;
  pauseGif?: boolean;
  /** Until a large photo has a thumbnail, its face is busy in the tray, and empty elsewhere. */
  inTray?: boolean;
  /** Something lies over its middle, so neither a mark nor words stand there. */
  covered?: boolean;
}

function Unavailable({ width, covered }: Pick<MediaFaceProps, "width" | "covered">) {
  const { strings } = useAppLanguage();
  if (covered || width < UNAVAILABLE_TEXT_FROM) return null;
  return (
    <Text
      aria-hidden
      variant="caption"
      color="textSecondary"
      cap={1.3}
      lines={2}
      className={styles.unavailable}
    >
      {strings.attachmentUnavailable}
    </Text>
  );
}

interface ContentProps extends MediaFaceProps {
  box: RefObject<Element | null>;
}

function Picture({ asset, width, pauseGif, inTray, covered, box }: ContentProps) {
  // Never the large photo itself meanwhile: several at once end the app on a phone with little memory.
  const { url, decoding, onError } = usePicture(asset, inTray ? "tray" : "face", box);
  const image = useRef<HTMLImageElement>(null);
  const canvas = useRef<HTMLCanvasElement>(null);
  const paused = asset.kind === "gif" && pauseGif;
  const drawStill = () => {
    if (image.current && canvas.current) drawFirstFrame(image.current, canvas.current, STILL_EDGE);
  };
  useLayoutEffect(drawStill);
  if (url === null) return <Unavailable width={width} covered={covered} />;
  if (url === undefined) return inTray && <ActivityIndicator size={22} delayMs={150} />;
  return (
    <>
      <img
        key={url}
        ref={image}
        src={url}
        alt=""
        decoding={decoding}
        draggable={false}
        className={styles.picture}
        style={paused ? { visibility: "hidden" } : undefined}
        onLoad={drawStill}
        onError={onError}
      />
      {paused && <canvas ref={canvas} className={styles.picture} />}
    </>
  );
}

function InPictureInPicture({ width, mark = 40, covered }: MediaFaceProps) {
  const { videoInPip } = useAppLanguage().strings;
  return (
    <span role="img" aria-label={videoInPip} className={styles.pip}>
      {!covered && <NativeControlIcon name="pip" size={Math.min(Math.max(mark, 16), 32)} />}
      {!covered && width >= PIP_TEXT_FROM && (
        <Text variant="caption" cap={1.3} lines={2}>
          {videoInPip}
        </Text>
      )}
    </span>
  );
}

function Video(props: MediaFaceProps) {
  const { asset, width, mark = 40, duration = true, covered } = props;
  const exists = useAssetUri(asset) !== null;
  const poster = useVideoPoster(asset, exists);
  const [failedPoster, setFailedPoster] = useState<string | null>(null);
  const isFloating = usePipAssetId() === asset.id;
  if (isFloating) return <InPictureInPicture {...props} />;
  // A play mark would lie on the words.
  if (!exists || (poster && poster === failedPoster)) return <Unavailable width={width} covered={covered} />;
  return (
    <>
      {poster && (
        <img
          src={poster}
          alt=""
          draggable={false}
          className={styles.picture}
          onError={() => setFailedPoster(poster)}
        />
      )}
      {!covered && (
        <span className={styles.mark} style={{ width: mark, height: mark }}>
          <NativeControlIcon name="play" size={Math.round(mark * 0.45)} />
        </span>
      )}
      {duration && asset.durationMs ? (
        <span
          aria-hidden
          className={styles.duration}
          style={{ left: MEDIA_CHIP_INSET, bottom: MEDIA_CHIP_INSET }}
        >
          {formatDuration(asset.durationMs)}
        </span>
      ) : null}
    </>
  );
}

/** The one drawing of a photo, a GIF or a video, at any size. Its box stands before its picture does. */
export function MediaFace(props: MediaFaceProps) {
  const { asset, width, height, radii } = props;
  const box = useRef<HTMLSpanElement>(null);
  const Content = asset.kind === "video" ? Video : Picture;
  return (
    <span
      ref={box}
      className={styles.face}
      style={{ width, height, borderRadius: borderRadius(radii) }}
      data-testid="media-face"
    >
      <Content key={asset.id} {...props} box={box} />
    </span>
  );
}
