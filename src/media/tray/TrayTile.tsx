import { useRef } from "react";
import { FileName } from "@/design/FileName";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { focusNeighbour, tabStops } from "@/design/layers/focus";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { ThemeScope } from "@/design/theme/ThemeScope";
import { size } from "@/design/theme/tokens";
import { attachmentLabel, formatSize } from "@/message/attachmentFacts";
import { showAlert } from "@/platform/alert";
import { focusedElement } from "@/platform/input/focus";
import type { StringTable } from "@/strings/table";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { copyImageToClipboard } from "../clipboardImage";
import { assetUri } from "../files/assetFiles";
import { MediaFace } from "../tiles/MediaFace";
import { fileBadgeText, uniformRadii } from "../tiles/mediaGrid";
import type { AttachmentTrayItem } from "./attachmentTray";
import styles from "./ComposerAttachmentTray.module.css";

const FACE = { width: 96, height: 96, radii: uniformRadii(16), mark: 30 };
const REMOVE_SLOP = Math.ceil((size.touchTarget - 22) / 2);

interface TrayTileProps {
  item: AttachmentTrayItem;
  among: readonly AttachmentTrayItem[];
  onPress?: () => void;
  onRemove?: () => void;
  onBackground?: () => void;
}

async function copyPicture(item: AttachmentTrayItem, strings: StringTable): Promise<void> {
  const uri = assetUri(item);
  const copied = uri !== null && (await copyImageToClipboard(uri));
  if (!copied) showAlert(strings.copyImage, strings.copyImageLater);
}

function offerPictureActions({ item, among, onBackground }: TrayTileProps, strings: StringTable): void {
  showAlert(attachmentLabel(item, strings, among), undefined, [
    { text: strings.copyImage, onPress: () => void copyPicture(item, strings) },
    ...(onBackground ? [{ text: strings.setBackground, onPress: onBackground }] : []),
    { text: strings.cancel, style: "cancel" },
  ]);
}

/** The keyboard's focus would go away with the tile. */
function passFocusOn(tile: HTMLElement | null): void {
  if (tile?.contains(focusedElement())) focusNeighbour(tabStops(tile.ownerDocument.body), 1);
}

function FileFace({ item }: { item: AttachmentTrayItem }) {
  return (
    <span className={styles.file}>
      {/* On a ground of its own, the colours of a tinted composer can't be read. */}
      <ThemeScope>
        <Text
          aria-hidden
          variant="caption"
          color="textSecondary"
          cap={1.4}
          className={styles.badge}
          data-type={fileBadgeText(item.displayName)}
        />
        <span className={styles.fileWords}>
          <FileName name={item.displayName} lines={2} variant="callout" color="textPrimary" cap={1.6} />
          <Text variant="caption" color="textSecondary" cap={1.6}>
            {formatSize(item.sizeBytes)}
          </Text>
        </span>
      </ThemeScope>
    </span>
  );
}

/** One waiting attachment with its buttons. A control whose action is absent is disabled. */
export function TrayTile(props: TrayTileProps) {
  const { item, onPress, onRemove } = props;
  const { strings } = useAppLanguage();
  const tile = useRef<HTMLLIElement>(null);
  const { kind, caption } = item;
  const label = attachmentLabel(item, strings, props.among);
  const isPicture = kind === "image" || kind === "gif";
  return (
    <li ref={tile} className={styles.tile} data-testid="tray-tile">
      <Pressable
        label={kind === "file" ? `${label}, ${formatSize(item.sizeBytes)}` : label}
        hint={strings.previewAttachmentHint}
        disabled={!onPress && !isPicture}
        onPress={onPress}
        onLongPress={isPicture ? () => offerPictureActions(props, strings) : undefined}
        className={styles.preview}
      >
        {kind === "file" ? <FileFace item={item} /> : <MediaFace asset={item} {...FACE} />}
      </Pressable>
      {caption && (
        <Pressable
          label={strings.captionOpen}
          onPress={() => showAlert(strings.captionOpen, caption)}
          className={styles.caption}
        >
          <NativeControlIcon name="rename" size={12} />
        </Pressable>
      )}
      <Pressable
        label={`${strings.removeAttachment}: ${label}`}
        disabled={!onRemove}
        hitSlop={REMOVE_SLOP}
        onPress={() => {
          passFocusOn(tile.current);
          onRemove?.();
        }}
        className={styles.remove}
      >
        <NativeControlIcon name="close" size={12} />
      </Pressable>
    </li>
  );
}
