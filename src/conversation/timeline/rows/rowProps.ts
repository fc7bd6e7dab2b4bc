import type { BubbleEmphasis } from "@/message/bubble/light";
import type { TimelineSelection } from "../../operations/selection/timelineSelection";
import type { TimelineRow } from "../data/timelineRow";

export interface RowProps {
  row: TimelineRow;
  /** The width to draw in, when it is less than the list's. */
  canvasWidth?: number;
  highlighted?: boolean;
  onHighlightEnd?: (messageId: string) => void;
  emphasis?: BubbleEmphasis;
  showTail?: boolean;
  selection?: TimelineSelection;
}
