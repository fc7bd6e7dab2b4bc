/*
 * Fills a bubble with what its message holds: attachments, then text, a link preview, the toggle
 * for a long text and a chip that counts replies. The message and layout decide which of these
 * appear, while the collapse hook decides whether the text is clipped and whether it gets a
 * toggle. In a focus preview a derived panel's text is drawn by another body, links get no card,
 * and attachments are also summed up in a line of words.
 */
import { useContext } from "react";
import { classes, css } from "@/design/css";
import { NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { radius, size, spacing } from "@/design/theme/tokens";
import { extractLinks } from "@/domain";
import { LinkPreviewCard } from "@/media/links/LinkPreviewCard";
import { AttachmentGrid } from "@/media/tiles/AttachmentGrid";
import { useLinkPreviewHidden } from "@/message/integrations";
import { mediaSummary } from "@/message/mediaLabels";
import { formatReplyCount } from "@/message/wording";
import { useAppLanguage } from "@/strings/useAppLanguage";
import styles from "./BubbleContent.module.css";
import { BubbleControl, LOW_CONTROL } from "./BubbleControl";
import { COLLAPSED_MESSAGE_LINES } from "./bodyCollapse";
import { type CellPieceProps, MEDIA_INSET } from "./cellLayout";
import { MessageActionsContext } from "./contexts";
import { MergedBubbleBody } from "./MergedBubbleBody";
import { MessageBody } from "./MessageBody";
import { useBodyCollapse } from "./useBodyCollapse";

/**
 * Built once for all cells. The stylesheet gets the number of lines as a custom property, so the
 * limit stays in one constant.
 */
const CLIP = css({ "--clip-lines": COLLAPSED_MESSAGE_LINES });
/** The half line that isn't worth a toggle is shown, as nothing could bring it back. */
const LOOSE_CLIP = css({ "--clip-lines": COLLAPSED_MESSAGE_LINES + 0.5 });

/** A message's attachments, with corners that follow those of its bubble. */
function CellAttachments({ cell: { message, pauseGif }, layout }: CellPieceProps) {
  const { media, own } = layout;
  const bleeds = media === "bleeding";
  // With a quote or a continuation above them the attachments no longer touch the bubble's upper
  // edge. They then go without the topmost style, and bleeding tiles take the control radius
  // instead of one derived from the bubble.
  const quoted = layout.replyQuote || layout.continuation;
  // Taking a tile's distance from the bubble's edge off the bubble's radius keeps both curves
  // concentric: a radius of 20 and an inset of 4 would give the tile 16.
  const inset = media === "inset" ? spacing.md : MEDIA_INSET;
  return (
    <div className={classes(bleeds && styles.bleeding, bleeds && !quoted && styles.topmost)}>
      <AttachmentGrid
        assets={message.assets ?? []}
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

/**
 * A component of its own, so that the hook runs just for a message that has a link. Hooks can't be
 * called under a condition inside BubbleContent.
 */
function LinkPreview({ messageId, url, own }: { messageId: string; url: string; own: boolean }) {
  if (useLinkPreviewHidden(messageId)) return null;
  return (
    <div className={styles.linkPreview} data-testid="link-preview-frame">
      <LinkPreviewCard
        url={url}
        own={own}
        textColor={own ? "textOnBubbleOwn" : "textPrimary"}
        secondaryColor={own ? "textOnBubbleOwnSecondary" : "textSecondary"}
        radius={radius.bubble - MEDIA_INSET}
      />
    </div>
  );
}

/**
 * Shown for a centered cell with at least one reply, so a count of 0 is never drawn.
 */
function ReplyChip({ cell: { message }, layout: { own, replyCount } }: CellPieceProps) {
  // Without a host the count still shows, but the chip is disabled, as nothing could open the
  // replies.
  const host = useContext(MessageActionsContext);
  const { strings } = useAppLanguage();
  return (
    <Pressable
      {...LOW_CONTROL}
      label={formatReplyCount(replyCount, strings)}
      hint={strings.repliesHint}
      disabled={!host}
      onPress={() => host?.openReplies(message.id)}
      className={classes(styles.chip, own && styles.ownChip)}
      testID="lineage-reply-chip"
    >
      <NativeControlIcon name="reply" size={size.icon.sm} />
      <span>{replyCount}</span>
    </Pressable>
  );
}

/** What a message itself holds, between its quotes and its footer. Its state is one message's: key it by the id. */
export function BubbleContent({ cell, layout }: CellPieceProps) {
  const { strings } = useAppLanguage();
  const { message, derivedPanel, focusPreview } = cell;
  const { id, text, assets = [] } = message;
  // The ref goes on the element inside the clipped one, so it stands for the content and not for
  // the box that cuts it off.
  const { contentRef, expanded, folded, clipped, torn, hasToggle, toggle } = useBodyCollapse(cell);
  const previewsPanel = derivedPanel && focusPreview;
  // A message with attachments and no text gets no body, which would be an empty block under the
  // pictures. One with neither still gets it, so the bubble isn't left without content, and so
  // does a derived panel with a merge, whatever its text.
  const hasBody = text !== "" || assets.length === 0 || Boolean(derivedPanel && message.merge);
  // A text with several links gets a card for the first alone; one without links gives undefined
  // here, and no card.
  const link = focusPreview ? undefined : extractLinks(text)[0];
  const toggleLabel = expanded ? strings.showLessText : strings.showMoreText;

  return (
    <>
      {layout.media && <CellAttachments cell={cell} layout={layout} />}
      {previewsPanel && (
        <div className={styles.panelPreview} data-testid="focus-merged-body-scroll">
          <MergedBubbleBody text={text} marks={message.marks} selectable={false} />
        </div>
      )}
      {!previewsPanel && hasBody && (
        <div
          className={classes(clipped && styles.clip, torn && styles.torn)}
          style={hasToggle ? CLIP : LOOSE_CLIP}
          data-testid="message-body-clip"
        >
          <div ref={contentRef}>
            <MessageBody cell={cell} layout={layout} folded={folded} />
          </div>
        </div>
      )}
      {focusPreview && assets.length > 0 && (
        <Text variant="callout" color="textSecondary" cap={2} lines={1} testID="focus-preview-media">
          {mediaSummary(assets, strings)}
        </Text>
      )}
      {link && <LinkPreview messageId={id} url={link.url} own={layout.own} />}
      {hasToggle && (
        <BubbleControl
          low
          label={toggleLabel}
          onPress={toggle}
          className={styles.toggle}
          testID="message-expand-toggle"
        >
          {toggleLabel}
        </BubbleControl>
      )}
      {cell.centered && layout.replyCount > 0 && <ReplyChip cell={cell} layout={layout} />}
    </>
  );
}
