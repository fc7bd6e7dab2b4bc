/*
 * Draws one message's bubble from its cell and a layout that was worked out beforehand. The kind
 * of media decides the box's padding and width limit, and the same pieces then go into one of two
 * wrappers: a plain element, or a trigger for the message menu when the layout is interactive.
 * Both wrappers take the same frame, so class, style and test id can't drift apart.
 */
import { classes } from "@/design/css";
import { MessageMenuTrigger } from "@/design/menus/MessageMenuTrigger";
import { radius, spacing } from "@/design/theme/tokens";
import { useTheme } from "@/design/theme/useTheme";
import type { MessageMarkState } from "@/message/actions";
import { mediaBlockWidth } from "@/message/attachmentFacts";
import { BubbleShape, useBubbleLight } from "@/message/bubble/BubbleShape";
import { BubbleContent } from "./BubbleContent";
import { CellFooter } from "./CellFooter";
import { Connections } from "./Connections";
import { type CellPieceProps, MEDIA_INSET, MESSAGE_CONTAINER_PADDING_VERTICAL } from "./cellLayout";
import styles from "./MessageCell.module.css";
import { TargetHighlight } from "./TargetHighlight";

function bubbleBox({ cell: { message }, layout: { media, jumbo } }: CellPieceProps) {
  // The attachments take this same inset off their tiles' corner radius, so the two have to change
  // together.
  if (media === "only") return { padding: MEDIA_INSET };
  const block = media === "bleeding" ? mediaBlockWidth(message.assets ?? [], message.text !== "") : null;
  // Bleeding media limits the bubble to its block plus an inset on each side, so that long text
  // wraps instead of widening it: a block of 240 with an inset of 4 would give 248. For other
  // media undefined sets no inline limit.
  return {
    padding: `${MESSAGE_CONTAINER_PADDING_VERTICAL}px ${jumbo ? spacing.xs : spacing.md}px`,
    maxWidth: block === null ? undefined : block + 2 * MEDIA_INSET,
  };
}

/** The bubble and everything in it, in its fixed order. */
export function Bubble({ cell, layout, marks }: CellPieceProps & { marks?: MessageMarkState }) {
  const { message, highlighted, onHighlightEnd, emphasis } = cell;
  const { own, tail, jumbo } = layout;
  const { colors } = useTheme();
  const { tone } = useBubbleLight(own);
  const frame = {
    className: classes(
      styles.bubble,
      own && !jumbo && styles.own,
      layout.media === "only" && styles.mediaOnly,
    ),
    style: bubbleBox({ cell, layout }),
    "data-testid": "message-bubble",
  };
  const pieces = (
    <>
      {!jumbo && (
        <BubbleShape
          radius={radius.bubble}
          color={colors[layout.color]}
          tone={tone}
          tail={tail}
          emphasis={emphasis}
        />
      )}
      {highlighted && <TargetHighlight messageId={message.id} onEnd={onHighlightEnd} tail={tail} />}
      <Connections cell={cell} layout={layout} />
      <BubbleContent key={message.id} cell={cell} layout={layout} />
      <CellFooter cell={cell} layout={layout} marks={marks} />
    </>
  );
  // A pressable would keep the mouse from selecting a read-only text.
  if (!layout.interactive) return <div {...frame}>{pieces}</div>;
  return (
    // The canvas around it is what the keyboard and screen readers meet.
    <MessageMenuTrigger {...frame} role="none" tabIndex={undefined} feedback="none">
      {pieces}
    </MessageMenuTrigger>
  );
}
