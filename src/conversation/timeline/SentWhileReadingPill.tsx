/*
 * Draws a floating button with a one-line summary of a message, led by a thumbnail or a file icon
 * where it has assets. The summary is made twice from the same data: without icons for the spoken
 * label, with them for the visible text.
 */
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { radius, size } from "@/design/theme/tokens";
import { MediaFace } from "@/media/tiles/MediaFace";
import { uniformRadii } from "@/media/tiles/mediaGrid";
import { mediaSummary } from "@/message/mediaLabels";
import type { MessageWithRelation } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./SentWhileReadingPill.module.css";

const LEAST_HEIGHT = 40;
/**
 * The touch area grows by half of what is missing on each side: a touch target of 44 would add 2
 * above and 2 below.
 */
const SLOP = (size.touchTarget - LEAST_HEIGHT) / 2;
const FACE = { width: 28, height: 28, radii: uniformRadii(radius.sm), mark: 16, duration: false };

interface SentWhileReadingPillProps {
  message: Pick<MessageWithRelation, "text" | "assets">;
  onPress(): void;
}

/** Names the message that was just sent and leads to it. It floats at the bottom of its positioned parent. */
export function SentWhileReadingPill({ message: { text, assets = [] }, onPress }: SentWhileReadingPillProps) {
  const { strings } = useAppLanguage();
  // With assets the text is only their caption. Without them it stands alone, and a null text
  // becomes an empty string.
  const summary = (icon: boolean) =>
    assets.length > 0 ? mediaSummary(assets, strings, { caption: text, icon }) : (text ?? "");
  // The first asset that isn't a file gives the thumbnail, even when files come before it. The
  // file icon is left for messages that have nothing but files.
  const pictured = assets.find((asset) => asset.kind !== "file");
  return (
    <div className={styles.position}>
      <Pressable
        label={`${strings.sentWhileReading}: ${summary(false)}`}
        hitSlop={{ top: SLOP, bottom: SLOP }}
        onPress={() => onPress()}
        className={styles.pill}
        style={{ minHeight: LEAST_HEIGHT }}
        testID="sent-while-reading"
      >
        {pictured && (
          <span aria-hidden data-testid="sent-while-reading-thumb">
            <MediaFace asset={pictured} {...FACE} />
          </span>
        )}
        {!pictured && assets.length > 0 && (
          <span className={styles.file} data-testid="sent-while-reading-file">
            <NativeControlIcon name="files" size={18} />
          </span>
        )}
        <Text variant="callout" lines={1} className={styles.text}>
          {summary(true)}
        </Text>
        <Text variant="headline" color="accent">
          ↓
        </Text>
      </Pressable>
    </div>
  );
}
