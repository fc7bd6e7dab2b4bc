import { countRender } from "@/diagnostics/performanceProbes";
import { plainEqual } from "@/lib/plainEqual";
import type { BubbleEmphasis } from "@/message/bubble/light";
import type { MessageViewModel } from "@/message/messageViewModel";

/** A cell is redrawn when a prop other than `message` changes its identity, so keep the handlers stable. */
export interface MessageCellProps {
  message: MessageViewModel;
  /** Caps the width from which the bubble's limit is taken. A read-only cell that has it draws inert links. */
  canvasWidth?: number;
  /** A combined message as a panel on the left, with the app's mark and a header. */
  derivedPanel?: boolean;
  /** The two-line preview at the head of a focus view; it takes no presses. */
  focusPreview?: boolean;
  /** A step of a continue focus. */
  centered?: boolean;
  /** The first message of a focus view. That of a reply focus has no menu. */
  lead?: "reply" | "continue";
  highlighted?: boolean;
  /** The highlight has ended, or the bubble was touched. */
  onHighlightEnd?: (messageId: string) => void;
  pauseGif?: boolean;
  showQuote?: boolean;
  /** False leaves the continuation out of the quotes, the label and the tail rule. */
  showContinuationQuote?: boolean;
  accessibilityPrefix?: string;
  latestReplyExcerpt?: string | null;
  /** Shown in place of the message's own count of direct replies. */
  attachedReplyCount?: number;
  emphasis?: BubbleEmphasis;
  showTail?: boolean;
}

/** Compares the message by structure and the rest by identity, and counts the prop that causes a redraw. */
export function messageCellPropsEqual(previous: MessageCellProps, next: MessageCellProps): boolean {
  const names = Object.keys({ ...previous, ...next }) as (keyof MessageCellProps)[];
  const changed = names.find((name) => {
    const same = name === "message" ? plainEqual : Object.is;
    return name in previous !== name in next || !same(previous[name], next[name]);
  });
  if (changed) countRender(`cb_${changed}`);
  return !changed;
}
