/*
 * Draws the pressable row for a file attachment, with a badge, the file name and the size. The
 * size is formatted once and serves both the trigger's label and the visible caption, so the two
 * can't differ. Both handlers are optional and go straight to the trigger, which is disabled when
 * neither is given.
 */
import { FileName } from "@/design/FileName";
import { MessageMenuTrigger } from "@/design/menus/MessageMenuTrigger";
import { Text } from "@/design/Text";
import type { ColorRole } from "@/design/theme/colorRoles";
import { attachmentLabel, formatSize } from "@/message/attachmentFacts";
import type { Asset } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./AttachmentGrid.module.css";
import { fileBadgeText } from "./mediaGrid";

interface FileRowProps {
  asset: Asset;
  /** The colour of the size. The rest takes the colour of the text around it. */
  secondary: ColorRole;
  /**
   * Without it a press does nothing, though the row stays enabled as long as `onLongPress` is
   * there.
   */
  onOpen?: () => void;
  onLongPress?: () => void;
}

/** A document in a message: its type, its name and its size. */
export function FileRow({ asset, secondary, onOpen, onLongPress }: FileRowProps) {
  const { strings } = useAppLanguage();
  const size = formatSize(asset.sizeBytes);
  return (
    <MessageMenuTrigger
      label={`${attachmentLabel(asset, strings)}, ${size}`}
      disabled={!onOpen && !onLongPress}
      onLongPress={onLongPress}
      onPress={onOpen}
      className={styles.fileRow}
      testID="file-row"
    >
      <Text
        variant="caption"
        cap={1.4}
        className={styles.badge}
        data-type={fileBadgeText(asset.displayName)}
      />
      <div className={styles.fileWords}>
        <FileName name={asset.displayName} lines={1} variant="callout" cap={2} />
        <Text variant="caption" color={secondary} cap={2}>
          {size}
        </Text>
      </div>
    </MessageMenuTrigger>
  );
}
