import type { StyleFragment } from "@/design/css";
import { SYSTEM_FONT_STACK } from "@/design/fonts/fontStack";
import type { Theme } from "@/design/theme/theme";
import { spacing, typography } from "@/design/theme/tokens";
import { jumboEmojiCount } from "@/domain";
import type { MessageMarkState } from "@/message/actions";
import type { BubbleTail } from "@/message/bubble/outline";
import type { MessageCellProps } from "./cellProps";

export const MESSAGE_CONTAINER_PADDING_VERTICAL = 9;
/** The edge that a bubble keeps beside its media. */
export const MEDIA_INSET = spacing.xs;

/** A label that follows neither the text size nor the font that the user chose. */
export const TOOL_LABEL_TEXT: StyleFragment = { ...typography.label, fontFamily: SYSTEM_FONT_STACK };

export function bubbleLinkStyle({ colors, mode }: Theme, own: boolean): StyleFragment {
  if (own) return { backgroundColor: colors.bubbleControlOverlay, fontWeight: "600" };
  return { color: mode === "light" ? colors.accentText : colors.accent, fontWeight: "600" };
}

const replyCountOf = ({ message, attachedReplyCount }: MessageCellProps): number =>
  attachedReplyCount ?? message.directReplyCount;

/** What else the cell has to show that bears on its media. */
interface CellSurroundings {
  marks?: MessageMarkState;
  /** The system's texts are larger than usual. */
  enlarged?: boolean;
}

/** Over media stands the bare time. More would cover the length of a narrow video, as a large time does, or a button. */
function timeFitsOverMedia(props: MessageCellProps, { marks, enlarged }: CellSurroundings): boolean {
  const { assets, editedAt } = props.message;
  if (marks?.favorite || marks?.pin || editedAt !== null) return false;
  if (enlarged && assets?.some((asset) => asset.kind === "video")) return false;
  return !(props.centered && replyCountOf(props) > 0);
}

/** How media stand in the bubble: alone, reaching to its edges above other content, or within its padding. */
function mediaLayout(props: MessageCellProps, surroundings: CellSurroundings) {
  const { message, focusPreview, derivedPanel } = props;
  const assets = message.assets ?? [];
  if (focusPreview || assets.length === 0) return null;
  if (derivedPanel) return "inset";
  const visuals = assets.filter((asset) => asset.kind !== "file").length;
  if (message.text === "" && visuals === assets.length && timeFitsOverMedia(props, surroundings))
    return "only";
  return visuals > 0 && !message.merge ? "bleeding" : "inset";
}

/** Everything that a cell's mode and message decide about how it is drawn; `hosted`: a screen takes its actions. */
export function cellLayout(props: MessageCellProps, hosted: boolean, surroundings: CellSurroundings = {}) {
  const { message, lead, derivedPanel = false, focusPreview = false, centered = false } = props;
  const { showQuote = true, showContinuationQuote = true, showTail = true } = props;
  const plain = !derivedPanel && !focusPreview && !centered;
  const own = message.isOwn && !focusPreview && !lead && !derivedPanel;
  const continuation = showContinuationQuote ? message.continuation : null;
  const partOf = message.mergedInto?.mode === "collapse" ? message.mergedInto : null;
  const connected = message.relation || continuation || message.merge || partOf || message.assets?.length;
  const replyQuote = showQuote ? message.relation : null;
  const jumbo = plain && !connected ? jumboEmojiCount(message.text) : null;

  const side: BubbleTail = own ? "right" : "left";
  const hasTail = derivedPanel || (showTail && !centered && !jumbo && !message.merge && !continuation);
  const middle = !derivedPanel && (focusPreview || centered);
  const others = focusPreview || lead ? "bubblePreview" : "bubbleSecondary";
  return {
    /** Drawn on the right in the own colours. */
    own,
    /** Neither a panel, a preview nor centred: only such a cell arrives with motion. */
    plain,
    interactive: hosted && !focusPreview && lead !== "reply",
    align: middle ? "center" : own ? "end" : "start",
    /** The side on which room is kept for a tail, so that bubbles with and without one stand in line. */
    tailRoom: centered && !derivedPanel ? null : side,
    tail: hasTail ? side : null,
    avatarRow: plain && (message.isGuide || lead === "reply"),
    color: derivedPanel ? "bubbleResource" : own ? "bubblePrimary" : others,
    jumbo,
    media: mediaLayout(props, surroundings),
    replyQuote,
    continuation,
    partOf,
    /** A quote or a label stands at the bubble's top, above the message's own content. */
    headed: Boolean(replyQuote || continuation || partOf || message.merge),
    replyCount: replyCountOf(props),
  } as const;
}

export type CellLayout = ReturnType<typeof cellLayout>;

/** What the pieces of a cell are handed. */
export interface CellPieceProps {
  cell: MessageCellProps;
  layout: CellLayout;
}
