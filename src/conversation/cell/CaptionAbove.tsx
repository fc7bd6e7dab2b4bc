/*
 * Places a message's caption cloud above its bubble and works out how wide the cloud may become.
 * The width starts from the cell's canvas, capped by the window, and loses margins, avatar and
 * tail room before the caption's share is taken. Pressing the cloud opens the media viewer at the
 * attachment that carries a caption, if there is one.
 */
import { type RefCallback, useState } from "react";
import { classes } from "@/design/css";
import { size, spacing } from "@/design/theme/tokens";
import { useStore } from "@/lib/useStore";
import { useMediaViewer } from "@/media/viewer/contexts";
import { TAIL_ROOM } from "@/message/bubble/outline";
import { observeSize } from "@/platform/measure";
import { frameSize } from "@/platform/window";
import { CAPTION_THOUGHT_RISE, CaptionThought } from "./CaptionThought";
import type { CellPieceProps } from "./cellLayout";
import styles from "./MessageCell.module.css";
import { RESOURCE_AVATAR_INSET } from "./ResourceBubble";

/**
 * The token is a percentage, and parseFloat drops its sign: "80%" would become 0.8.
 */
const BUBBLE_SHARE = Number.parseFloat(size.bubbleMaxWidth) / 100;
const CAPTION_SHARE = 0.7;

/** The width of the element whose `ref` is `onLayout`, and never more than the window's or the limit. */
function useContainerWidth(limit?: number): { width: number; onLayout: RefCallback<HTMLElement> } {
  const windowWidth = useStore(frameSize, (size) => size.width);
  const [measured, setMeasured] = useState(Number.POSITIVE_INFINITY);
  const onLayout: RefCallback<HTMLElement> = (element) => {
    if (element) return observeSize(element, ({ width }) => width > 0 && setMeasured(width));
  };
  // A limit that is absent or 0 is replaced by the window's width, as undefined would make the
  // minimum NaN and 0 would leave the caption no width.
  return { width: Math.min(measured, windowWidth, limit && limit > 0 ? limit : windowWidth), onLayout };
}

/** Places the caption cloud over the upper edge of a bubble, on its tail's side. */
export function CaptionAbove({ cell, layout, text }: CellPieceProps & { text: string }) {
  const { width } = useContainerWidth(cell.canvasWidth);
  const viewer = useMediaViewer();
  const { assets = [] } = cell.message;
  // A caption of nothing but spaces counts as none, and the first real one wins.
  const captioned = assets.find(({ caption }) => caption?.trim());
  // The viewer gets all the attachments, not just the captioned one. Without a viewer or a caption
  // the cloud has no press action.
  const open = viewer && captioned ? () => viewer.open(assets, captioned.id) : undefined;
  const room = layout.tailRoom ? TAIL_ROOM : 0;
  const avatar = cell.derivedPanel || layout.avatarRow ? RESOURCE_AVATAR_INSET : 0;
  // With a width of 400, margins of 12, a bubble share of 0.8, an avatar inset of 36 and a tail
  // room of 6, this is 376 × 0.8 − 42 = 258.8, and the cloud may be 181 wide. A very narrow canvas
  // ends at 0, not below.
  const innerWidth = Math.max(0, (width - 2 * spacing.md) * BUBBLE_SHARE - avatar - room);
  const edge = layout.own ? { right: room + spacing.sm } : { left: room + spacing.sm };
  // Under a heading the cloud takes its own space in the flow; otherwise it is lifted by its rise
  // and offset from the tail's side.
  const place = layout.headed
    ? { className: classes(styles.captionInFlow, layout.own && styles.end) }
    : { className: styles.caption, style: { top: -CAPTION_THOUGHT_RISE, ...edge } };
  return (
    <div {...place}>
      <CaptionThought
        text={text}
        own={layout.own}
        maxWidth={Math.round(CAPTION_SHARE * innerWidth)}
        onPress={open}
      />
    </div>
  );
}
