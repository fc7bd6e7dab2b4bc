import { useState } from "react";
import { Text } from "@/design/Text";
import type { TextStyleName } from "@/design/theme/tokens";
import { useTheme } from "@/design/theme/useTheme";
import { conversationInitials } from "@/domain";
import { usePicture } from "@/media/files/usePicture";
import type { ConversationAvatar } from "@/repositories/client";
import styles from "./ConversationAvatarTile.module.css";
import { tagTone } from "./tagTone";

interface ConversationAvatarTileProps {
  avatar?: ConversationAvatar | null;
  title?: string | null;
  size: number;
  radius: number;
  /** The CSS colours of the tile and its initials when the avatar gives none. */
  fill: string;
  ink: string;
  textStyle: TextStyleName;
  /** The largest factor by which the font scale may enlarge the initials. */
  cap?: number;
  testID?: string;
}

/** A conversation's avatar. The initials stay under a picture until it has loaded, and return if it fails. */
export function ConversationAvatarTile({
  avatar,
  title,
  size,
  radius,
  fill,
  ink,
  textStyle,
  cap = 1,
  testID,
}: ConversationAvatarTileProps) {
  const theme = useTheme();
  const [loadedUrl, setLoadedUrl] = useState<string | null>(null);
  const { bg, fg } = avatar?.kind === "color" ? tagTone(theme, avatar.color) : { bg: fill, fg: ink };
  const { url, onError } = usePicture(avatar?.kind === "image" ? { storageKey: avatar.storageKey } : null);
  return (
    <span
      className={styles.tile}
      style={{ width: size, height: size, borderRadius: radius, backgroundColor: bg, color: fg }}
      aria-hidden
      data-testid={testID}
    >
      {!(url && url === loadedUrl) && (
        <Text variant={textStyle} cap={cap}>
          {conversationInitials(title ?? null)}
        </Text>
      )}
      {url && (
        <img
          key={url}
          className={styles.image}
          src={url}
          alt=""
          fetchPriority="low"
          onLoad={() => setLoadedUrl(url)}
          onError={onError}
          data-testid={testID && `${testID}-image`}
        />
      )}
    </span>
  );
}
