import type { ReactNode } from "react";
import type { DomainEventBus } from "@/domain";
import type { MessageCellProps } from "../cell/cellProps";

/** What a focus view hands on to its cells as it is. Keep the handlers stable, or every cell is redrawn. */
export type FocusCellProps = Pick<
  MessageCellProps,
  | "canModify"
  | "canMove"
  | "canMerge"
  | "onHighlightEnd"
  | "onOpenReplies"
  | "onLongPress"
  | "onAction"
  | "onOpenProvenance"
>;

export interface FocusViewProps extends FocusCellProps {
  events: DomainEventBus;
  conversationId: string;
  localUserId: string;
  /** Shown in the header once the lead has scrolled away. */
  preview?: ReactNode;
  /** The message to open at and light up. */
  highlightId: string | null;
  onBack: () => void;
  onClose: () => void;
  /** What the view is about no longer exists here. */
  onGone: () => void;
}
