import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { size } from "@/design/theme/tokens";
import { mediaSummary } from "@/message/mediaLabels";
import type { MessageWithRelation } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./SentWhileReadingPill.module.css";

const LEAST_HEIGHT = 40;
const SLOP = (size.touchTarget - LEAST_HEIGHT) / 2;

interface SentWhileReadingPillProps {
  message: Pick<MessageWithRelation, "text" | "assets">;
  onPress(): void;
}

/** Names the message that was just sent and leads to it. It floats at the bottom of its positioned parent. */
export function SentWhileReadingPill({ message: { text, assets = [] }, onPress }: SentWhileReadingPillProps) {
  const { strings } = useAppLanguage();
  const summary = (icon: boolean) =>
    assets.length > 0 ? mediaSummary(assets, strings, { caption: text, icon }) : (text ?? "");
  const onlyDocuments = assets.length > 0 && assets.every((asset) => asset.kind === "file");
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
        {onlyDocuments && (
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
