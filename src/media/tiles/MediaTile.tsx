import { MessageMenuTrigger } from "@/design/menus/MessageMenuTrigger";
import { Text } from "@/design/Text";
import { attachmentLabel } from "@/message/attachmentFacts";
import type { Asset } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { useAssetUri } from "../files/useAssetUri";
import { usePipAssetId } from "../viewer/contexts";
import styles from "./AttachmentGrid.module.css";
import { MediaFace, type MediaFaceProps } from "./MediaFace";
import { borderRadius } from "./mediaGrid";

interface MediaTileProps extends Omit<MediaFaceProps, "mark" | "duration" | "covered"> {
  onOpen?: () => void;
  onLongPress?: () => void;
  /** How many media the tile stands for, itself included; 0 for only itself. */
  overflow: number;
  /** What a screen reader calls those media. */
  label?: string;
  /** The media of the message, this one included. */
  among: readonly Asset[];
}

/** A photo, a GIF or a video in a message. Its long press is the message's. */
export function MediaTile({ onOpen, onLongPress, overflow, label, among, ...face }: MediaTileProps) {
  const { strings } = useAppLanguage();
  const exists = useAssetUri(face.asset) !== null;
  const kind = attachmentLabel(face.asset, strings, among);
  const isFloating = usePipAssetId() === face.asset.id;
  const own = [kind, !exists && strings.attachmentUnavailable, isFloating && strings.videoInPip]
    .filter(Boolean)
    .join(". ");
  const opens = onOpen !== undefined && exists;
  return (
    <MessageMenuTrigger
      label={overflow > 0 && label ? `${label}. +${overflow}` : own}
      role={opens ? "button" : "img"}
      tabIndex={opens ? 0 : undefined}
      disabled={!opens && !onLongPress}
      onLongPress={onLongPress}
      feedback={opens ? "opacity" : "none"}
      onPress={opens ? onOpen : undefined}
      className={styles.tile}
      style={{ borderRadius: borderRadius(face.radii) }}
      testID="media-tile"
    >
      <MediaFace {...face} covered={overflow > 0} />
      {overflow > 0 && (
        <Text aria-hidden variant="title" color="textOnBubbleOwn" cap={1.4} className={styles.overflow}>
          {`+${overflow}`}
        </Text>
      )}
    </MessageMenuTrigger>
  );
}
