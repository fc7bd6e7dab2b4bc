import { type MessageViewModel, toMessageViewModel } from "@/message/messageViewModel";
import type {
  ContinueSummary,
  MessageCursor,
  ReplyClusterSummary,
  TimelineItem,
  TimelineItemKind,
} from "@/repositories/client";

export interface TimelineRow extends MessageViewModel {
  kind: TimelineItemKind;
  replyCluster: ReplyClusterSummary | null;
  continueCard: ContinueSummary | null;
  /** False when the message is already a source of a merge. */
  mergeSelectable: boolean;
}

export function toTimelineRow(item: TimelineItem, localUserId: string): TimelineRow {
  return {
    ...toMessageViewModel(item.message, localUserId),
    kind: item.kind,
    replyCluster: item.replyCluster,
    continueCard: item.continuation,
    mergeSelectable: item.mergeSelectable,
  };
}

/** By time of creation, then by id as text. */
export function inTimelineOrder(a: MessageCursor, b: MessageCursor): number {
  return a.createdAt - b.createdAt || (a.id < b.id ? -1 : Number(a.id > b.id));
}
