/*
 * Draws attachments as picture tiles with file rows below them, and decides what a press on each
 * does. AttachmentGrid splits the list by kind and builds one opener, which MediaBlock and
 * FileRows ask for the press of each item they draw. The blocks see only their own kind, while the
 * viewer is given the full list, so a person can get from a photo to the files beside it. No state
 * is kept here: all follows from the props, the language and the viewer in context.
 */
import { css } from "@/design/css";
import { MessageMenuTrigger } from "@/design/menus/MessageMenuTrigger";
import { Text } from "@/design/Text";
import type { ColorRole } from "@/design/theme/colorRoles";
import { SINGLE_MAX, singleTileSize } from "@/message/attachmentFacts";
import { mediaSummary } from "@/message/mediaLabels";
import type { Asset } from "@/repositories/client";
import { countText } from "@/strings/counts";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { useMediaViewer } from "../viewer/contexts";
import styles from "./AttachmentGrid.module.css";
import { FileRow } from "./FileRow";
import { MediaTile } from "./MediaTile";
import { GRID_GAP, MAX_FILE_ROWS, planMediaGrid, ROW_TILES, tileRadii } from "./mediaGrid";

/**
 * Set once on the outermost element, as custom properties are inherited by the rows and columns
 * inside. It takes the number from mediaGrid, so the styles and the layout plan share one gap.
 */
const GAP = css({ "--grid-gap": `${GRID_GAP}px` });

interface AttachmentGridProps {
  assets: readonly Asset[];
  /** Of file sizes. Names take the colour of the text around the grid. */
  secondaryColor?: ColorRole;
  tileRadius: number;
  /**
   * True when left out. It has no effect while file rows stand below the tiles, since the tiles'
   * lower corners are then inner ones.
   */
  roundBottom?: boolean;
  /** Keeps file rows this far from both sides. */
  fileInset?: number;
  /** A lone upright picture takes the whole width too. */
  fill?: boolean;
  /**
   * Reaches the tiles only, where a paused GIF shows its first frame.
   */
  pauseGif?: boolean;
  /** Takes the press in place of the viewer. */
  onOpen?: (asset: Asset) => void;
  /** Outside a message, whose menu takes it otherwise. */
  onLongPress?: () => void;
}

/** What a press on an attachment does; nothing where there is no viewer. */
type Opener = (asset: Asset) => (() => void) | undefined;

/**
 * Here `assets` holds one kind only, and the blocks use `opener`; `onOpen` is already worked into
 * it.
 */
interface BlockProps extends AttachmentGridProps {
  opener: Opener;
}

function MediaBlock({
  assets: media,
  tileRadius,
  roundBottom = true,
  fill,
  pauseGif,
  opener,
  onLongPress,
}: BlockProps) {
  const { strings } = useAppLanguage();
  // `rows` holds the number of tiles in each row, and `visible` is their sum. Five items give two
  // rows of two, so 4 are visible, and an overflow of 2 goes to the last tile alone.
  const { rows, visible, overflow } = planMediaGrid(media.length);
  // Names the group, and goes to every tile as well. A lone item needs neither, so the group role
  // is then left out too.
  const label = media.length > 1 ? mediaSummary(media, strings, { icon: false }) : undefined;
  return (
    <div {...(label && { role: "group", "aria-label": label })} className={styles.column}>
      {rows.map((count, row) => {
        // Right for two rows at most: the second starts where the visible tiles less its own
        // begin. Rows of 1 and 2 give 3 - 2 = 1. It also serves as the key, being different for
        // each row.
        const first = row === 0 ? 0 : visible - count;
        return (
          <div key={first} className={styles.row}>
            {media.slice(first, first + count).map((asset, column) => (
              <MediaTile
                key={asset.id}
                asset={asset}
                {...(visible === 1 ? singleTileSize(asset, SINGLE_MAX, fill) : ROW_TILES[count])}
                radii={tileRadii(rows, { row, column }, tileRadius, roundBottom)}
                overflow={first + column === visible - 1 ? overflow : 0}
                label={label}
                among={media}
                pauseGif={pauseGif}
                onOpen={opener(asset)}
                onLongPress={onLongPress}
              />
            ))}
          </div>
        );
      })}
    </div>
  );
}

function FileRows({
  assets: files,
  secondaryColor = "textSecondary",
  fileInset,
  opener,
  onLongPress,
}: BlockProps) {
  const { strings } = useAppLanguage();
  // Zero or negative when all files fit, but it is read only where a hidden file exists. Four
  // files give 4 - 3 = 1.
  const hidden = files.length - MAX_FILE_ROWS;
  // Undefined when no file is left over, and then the row with the count is not drawn.
  const firstHidden = files[MAX_FILE_ROWS];
  // The count opens the first file it hides. Without an opener the row can still take a long
  // press, and it is disabled only when it has neither.
  const openHidden = firstHidden && opener(firstHidden);
  return (
    <div className={styles.column} style={{ paddingInline: fileInset }}>
      {files.slice(0, MAX_FILE_ROWS).map((asset) => (
        <FileRow
          key={asset.id}
          asset={asset}
          secondary={secondaryColor}
          onOpen={opener(asset)}
          onLongPress={onLongPress}
        />
      ))}
      {firstHidden && (
        <MessageMenuTrigger
          disabled={!openHidden && !onLongPress}
          onPress={openHidden}
          onLongPress={onLongPress}
          className={styles.fileRow}
        >
          <Text variant="callout" color={secondaryColor} cap={2}>
            {`+${countText(strings, "files", hidden)}`}
          </Text>
        </MessageMenuTrigger>
      )}
    </div>
  );
}

/** A message's attachments: up to four tiles, then up to three files, each with a count of the rest. */
export function AttachmentGrid(props: AttachmentGridProps) {
  const { assets, roundBottom = true, onOpen } = props;
  const viewer = useMediaViewer();
  // The caller's own handler goes first. The viewer gets `assets` unsplit and in the message's
  // order, with the id of the pressed one to start from.
  const open = onOpen ?? (viewer && ((asset: Asset) => viewer.open(assets, asset.id)));
  // Answers undefined, not an empty function, so that a tile or row can tell that a press does
  // nothing.
  const opener: Opener = (asset) => (open ? () => open(asset) : undefined);
  // Whatever is not a file counts as media, so the two filters together keep each asset exactly
  // once and in order.
  const media = assets.filter(({ kind }) => kind !== "file");
  const files = assets.filter(({ kind }) => kind === "file");
  return (
    <div className={styles.column} style={GAP} data-testid="attachment-grid">
      {media.length > 0 && (
        <MediaBlock
          {...props}
          assets={media}
          roundBottom={roundBottom && files.length === 0}
          opener={opener}
        />
      )}
      {files.length > 0 && <FileRows {...props} assets={files} opener={opener} />}
    </div>
  );
}
