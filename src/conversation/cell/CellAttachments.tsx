/*
 * Turns the layout's media mode into the corners, insets and fill of an attachment grid. The
 * wrapper gets its bleeding style in that mode alone, and its topmost style when no quote stands
 * above the tiles.
 */
import { classes } from "@/design/css";
import { radius, spacing } from "@/design/theme/tokens";
import { AttachmentGrid } from "@/media/tiles/AttachmentGrid";
import styles from "./BubbleContent.module.css";
import { type CellPieceProps, MEDIA_INSET } from "./cellLayout";

/** A message's attachments, with corners that follow those of its bubble. */
export function CellAttachments({ cell: { message, pauseGif }, layout }: CellPieceProps) {
  const { media, own } = layout;
  const bleeds = media === "bleeding";
  // A quote above separates the tiles from the bubble's top corners, so bleeding tiles then take
  // the control radius.
  const quoted = layout.replyQuote || layout.continuation;
  // Subtracted from the bubble's radius below, which keeps the tile's curve parallel to the
  // bubble's.
  const inset = media === "inset" ? spacing.md : MEDIA_INSET;
  return (
    <div className={classes(bleeds && styles.bleeding, bleeds && !quoted && styles.topmost)}>
      <AttachmentGrid
        assets={message.assets ?? []}
        messageId={message.id}
        secondaryColor={own ? "textOnBubbleOwnSecondary" : "textSecondary"}
        tileRadius={bleeds && quoted ? radius.control : radius.bubble - inset}
        roundBottom={media === "only"}
        fileInset={bleeds ? spacing.md - MEDIA_INSET : 0}
        fill={bleeds && message.text !== ""}
        pauseGif={pauseGif}
      />
    </div>
  );
}
