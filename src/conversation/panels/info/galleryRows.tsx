/*
 * Draws the contents of the info pages' gallery: a grid of pictures and videos, a list of
 * documents, a list of links, and a small strip of overlapping thumbnails. The grid and the lists
 * hand their rows to `CardList`, which scrolls them and mounts those near the view. A press on an
 * asset goes back to the caller through `onOpen`, while a link is opened right here. Nothing is
 * fetched, sorted or kept: items appear in the order they are given.
 */
import type { ReactNode } from "react";
import { FileName } from "@/design/FileName";
import { type ControlIconName, NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable, type PressableProps } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { compactLinkLabel } from "@/domain";
import { useStore } from "@/lib/useStore";
import { MediaFace } from "@/media/tiles/MediaFace";
import { uniformRadii } from "@/media/tiles/mediaGrid";
import { attachmentLabel, formatSize } from "@/message/attachmentFacts";
import { dateTimeFormat, shortDate } from "@/message/dateTimeFormat";
import { openLink } from "@/message/openLink";
import { presentNoon } from "@/platform/presentDay";
import type { ConversationAsset, ConversationLink } from "@/repositories/client";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./listPages.module.css";
import { CardList, IconChip, tinted } from "./pieces";

/**
 * `galleryTileSide` divides the page's width by three as well, so the two must change together.
 */
const COLUMNS = 3;

interface AssetListProps {
  items: ConversationAsset[];
  onOpen(item: ConversationAsset): void;
}

/**
 * `side` is both the width and the height of a tile, in pixels; the caller works it out from the
 * page's width.
 */
export function MediaGrid({ items, side, onOpen }: AssetListProps & { side: number }) {
  const { strings } = useAppLanguage();
  // Seven items make three rows, of 3, 3 and 1, as `slice` stops at the end of the list. Without
  // items there are no rows.
  const rows = Array.from({ length: Math.ceil(items.length / COLUMNS) }, (_, row) =>
    items.slice(row * COLUMNS, (row + 1) * COLUMNS),
  );
  // Each label is made with the assets of the whole grid, not just those of its row.
  const media = items.map(({ asset }) => asset);
  return (
    <CardList rows={rows}>
      {(row) => (
        <div className={styles.tiles}>
          {row.map((item) => (
            <Pressable
              key={`${item.messageId} ${item.asset.id}`}
              className={styles.tile}
              label={attachmentLabel(item.asset, strings, media)}
              onPress={() => onOpen(item)}
              testID={`gallery-item-${item.asset.id}`}
            >
              <MediaFace asset={item.asset} width={side} height={side} radii={uniformRadii(10)} mark={28} />
            </Pressable>
          ))}
        </div>
      )}
    </CardList>
  );
}

/**
 * The class and the style come after the spread, so those a caller passes are overridden. The tint
 * set here colours the chip inside.
 */
function Entry({
  icon,
  children,
  ...button
}: PressableProps & { icon: ControlIconName; children: ReactNode }) {
  return (
    <Pressable {...button} className={styles.entry} style={tinted("accent")}>
      <IconChip>
        <NativeControlIcon name={icon} size={18} />
      </IconChip>
      <span className={styles.entryText}>{children}</span>
    </Pressable>
  );
}

/**
 * The size is part of the label as well as of the visible text, since the label stands in for what
 * the button contains.
 */
export function DocumentList({ items, onOpen }: AssetListProps) {
  const { strings } = useAppLanguage();
  return (
    <CardList rows={items}>
      {(item) => (
        <Entry
          icon="files"
          label={`${attachmentLabel(item.asset, strings)}, ${formatSize(item.asset.sizeBytes)}`}
          onPress={() => onOpen(item)}
          testID={`gallery-item-${item.asset.id}`}
        >
          <FileName name={item.asset.displayName} lines={1} variant="callout" cap={1.8} />
          <Text variant="caption" color="textSecondary" cap={1.6}>
            {formatSize(item.asset.sizeBytes)}
          </Text>
        </Entry>
      )}
    </CardList>
  );
}

export function LinkList({ links }: { links: ConversationLink[] }) {
  const { strings, tag } = useAppLanguage();
  // Read from a store, so the rows are drawn again with fitting dates when the present day
  // changes.
  const now = useStore(presentNoon);
  return (
    <CardList rows={links}>
      {({ messageId, url, host, createdAt }) => {
        // `shortDate` chooses the format from both days. The text's length is also passed on as
        // `ending`, so it has to be the very string that closes `name`.
        const date = dateTimeFormat(tag, shortDate(createdAt, now)).format(createdAt);
        return (
          <Entry
            icon="openIn"
            role="link"
            label={url}
            hint={strings.openLink}
            onPress={() => void openLink(url)}
            testID={`gallery-link-${messageId}`}
          >
            <Text variant="callout" lines={1} cap={1.8}>
              {host}
            </Text>
            <FileName
              lines={1}
              name={`${compactLinkLabel(url)} · ${date}`}
              ending={date.length}
              variant="caption"
              color="textSecondary"
              cap={1.6}
            />
          </Entry>
        );
      }}
    </CardList>
  );
}

/** The three newest pictures, overlapping. */
export function GalleryStrip({ items }: { items: ConversationAsset[] }) {
  // Files are dropped before the cut, so they take no place: file, image, video, gif, image gives
  // image, video, gif. Taking the first three as the newest relies on items that come newest
  // first.
  const newest = items.filter(({ asset }) => asset.kind !== "file").slice(0, 3);
  if (newest.length === 0) return null;
  // The stacking goes 3, 2, 1, so the newest lies on top; by default later siblings would cover
  // earlier ones.
  return (
    <span aria-hidden className={styles.strip} data-testid="gallery-strip">
      {newest.map(({ asset, messageId }, index) => (
        <span key={`${messageId} ${asset.id}`} className={styles.thumb} style={{ zIndex: 3 - index }}>
          <MediaFace
            asset={asset}
            width={30}
            height={30}
            radii={uniformRadii(0)}
            mark={12}
            duration={false}
          />
        </span>
      ))}
    </span>
  );
}
