/*
 * Draws one tile of the composer's tray, for a stored attachment or for a file that is still being
 * copied. `TrayTile` tells the two apart by whether its props hold `arrival`, and puts the
 * matching face into a list item with a remove button and, where there is a caption, a button that
 * shows it. A stored picture also answers a long press with a choice of actions. The tray's
 * contents aren't changed here: press, removal and background go out through callbacks.
 */
import { useRef } from "react";
import { ActivityIndicator } from "@/design/controls/ActivityIndicator";
import { classes } from "@/design/css";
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
import type { Arrival } from "./arrivals";
import type { AttachmentTrayItem } from "./attachmentTray";
import styles from "./ComposerAttachmentTray.module.css";

/**
 * Spread into `MediaFace`, so a stored photo, GIF or video gets the same box of 96 by 96 whatever
 * its own proportions.
 */
const FACE = { width: 96, height: 96, radii: uniformRadii(16), mark: 30 };
/** Most files are stored sooner, and then nothing has flashed. */
const BUSY_DELAY_MS = 150;
/**
 * Half of what the touch target has beyond 22, for each side. It is rounded up so that 22 and both
 * sides together never fall short: a target of 45 would give 12 and not 11.5.
 */
const REMOVE_SLOP = Math.ceil((size.touchTarget - 22) / 2);

interface StoredTileProps {
  item: AttachmentTrayItem;
  /**
   * The stored items of the tray, this one included. Files that are still arriving aren't among
   * them.
   */
  among: readonly AttachmentTrayItem[];
  /**
   * Absent when the tray has neither an editor for this item nor a viewer. A photo or a GIF then
   * stays enabled for its long press, but a video or a file is disabled.
   */
  onPress?: () => void;
  /**
   * The tray passes it for images alone, so the actions of a GIF don't offer a background.
   */
  onBackground?: () => void;
}

/**
 * `onRemove` is common to both kinds: for a stored item it removes the asset, for an arrival it
 * lets the copy go.
 */
type TrayTileProps = (StoredTileProps | { arrival: Arrival }) & { onRemove?: () => void };

async function copyPicture(item: AttachmentTrayItem, strings: StringTable): Promise<void> {
  const uri = assetUri(item);
  // The check for null comes first, so no copy is tried without a URI. Both a missing URI and a
  // copy that answers false lead to the same alert.
  const copied = uri !== null && (await copyImageToClipboard(uri));
  if (!copied) showAlert(strings.copyImage, strings.copyImageLater);
}

function offerPictureActions({ item, among, onBackground }: StoredTileProps, strings: StringTable): void {
  showAlert(attachmentLabel(item, strings, among), undefined, [
    { text: strings.copyImage, onPress: () => void copyPicture(item, strings) },
    ...(onBackground ? [{ text: strings.setBackground, onPress: onBackground }] : []),
    { text: strings.cancel, style: "cancel" },
  ]);
}

/** The keyboard's focus would go away with the tile. */
function passFocusOn(tile: HTMLElement | null): void {
  // Focus that lies outside this tile, such as in a text field, is left alone. The tab stops come
  // from the whole document and not only from the tray, so there can be a neighbour even when this
  // is the last tile.
  if (tile?.contains(focusedElement())) focusNeighbour(tabStops(tile.ownerDocument.body), 1);
}

/**
 * The badge's text goes into `data-type`: "report.pdf" gives "PDF". Badge, name and size add
 * nothing to the label of the surrounding `Pressable`, which already holds the name's label and
 * the size.
 */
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

/** Stands in the place of a file that is being copied, in the size that it will have. */
function ArrivingFace({ arrival: { name, source } }: { arrival: Arrival }) {
  const { strings } = useAppLanguage();
  // An arrival has no asset and so no kind yet, only its source. What comes from "media" shows
  // progress alone, and the rest shows its name as well.
  const isMedia = source === "media";
  return (
    <span
      role="img"
      aria-label={`${name}, ${isMedia ? strings.mediaCopying : strings.filesCopying}`}
      className={classes(styles.preview, isMedia ? styles.arriving : styles.file)}
    >
      <span className={styles.progress}>
        <ActivityIndicator size={22} delayMs={BUSY_DELAY_MS} />
      </span>
      {!isMedia && (
        <span className={styles.fileWords}>
          <FileName name={name} lines={2} variant="callout" cap={1.6} />
        </span>
      )}
    </span>
  );
}

function StoredFace(props: StoredTileProps) {
  const { item, among, onPress } = props;
  const { strings } = useAppLanguage();
  const { kind } = item;
  const label = attachmentLabel(item, strings, among);
  // A video doesn't count as a picture here, so it gets no long press.
  const isPicture = kind === "image" || kind === "gif";
  return (
    <Pressable
      label={kind === "file" ? `${label}, ${formatSize(item.sizeBytes)}` : label}
      hint={strings.previewAttachmentHint}
      disabled={!onPress && !isPicture}
      onPress={onPress}
      onLongPress={isPicture ? () => offerPictureActions(props, strings) : undefined}
      className={styles.preview}
    >
      {kind === "file" ? <FileFace item={item} /> : <MediaFace asset={item} inTray {...FACE} />}
    </Pressable>
  );
}

/** One waiting attachment with its buttons. A control whose action is absent is disabled. */
export function TrayTile({ onRemove, ...tileProps }: TrayTileProps) {
  const { strings } = useAppLanguage();
  const tile = useRef<HTMLLIElement>(null);
  // The check also narrows the union type, so the branches below can read `arrival` or `item`
  // without a cast.
  const arrives = "arrival" in tileProps;
  const name = arrives ? tileProps.arrival.name : attachmentLabel(tileProps.item, strings, tileProps.among);
  const caption = arrives ? null : tileProps.item.caption;
  // The list item and its remove button are the same elements for both kinds. As the tray keeps
  // the key when a copy has ended, React swaps the face and leaves the focus on the button.
  return (
    <li ref={tile} className={styles.tile} data-testid={arrives ? "tray-arrival" : "tray-tile"}>
      {arrives ? <ArrivingFace arrival={tileProps.arrival} /> : <StoredFace {...tileProps} />}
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
        label={`${strings.removeAttachment}: ${name}`}
        disabled={!onRemove}
        hitSlop={REMOVE_SLOP}
        onPress={() => {
          // This must come before the removal, while the tile is still in the document and its
          // focus can be found.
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
