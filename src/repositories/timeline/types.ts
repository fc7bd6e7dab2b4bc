import type { MediaPreview, MessageCursor, MessageWithRelation } from "../records/types";

export interface LatestReply {
  messageId: string;
  parentMessageId: string;
  authorId: string;
  createdAt: number;
  editedAt: number | null;
  excerpt: string | null;
}

export interface ReplyClusterSummary {
  replyCount: number;
  directReplyCount: number;
  latestReply: LatestReply;
}

/** What a continuation card shows of the chain that ends in its message. */
export interface ContinueSummary {
  rootMessageId: string;
  rootAvailable: boolean;
  rootExcerpt: string | null;
  rootMedia?: MediaPreview;
  latestMessageId: string;
  /** The root and the latest step count too. */
  stepCount: number;
  /** The live ones among the last 1,000 steps. */
  availableStepCount: number;
  truncated: boolean;
}

export type TimelineItemKind = "continue-card" | "merge-destination" | "reply-cluster" | "thought";

/** A thought that stands on its own, with what hangs under it. */
export interface TimelineItem {
  kind: TimelineItemKind;
  key: string;
  message: MessageWithRelation;
  cursor: MessageCursor;
  replyCluster: ReplyClusterSummary | null;
  continuation: ContinueSummary | null;
  mergeSelectable: boolean;
  mergeIneligibleReason: "already_merged" | null;
}

export interface CollapsedInto {
  mergeId: string;
  destinationMessageId: string;
}

export type TimelinePlacement =
  | { kind: "timeline" }
  | ({ kind: "merge-source" } & CollapsedInto)
  | {
      kind: "reply-child";
      attachmentMessageId: string;
      parentMessageId: string;
      focusOriginMessageId: string;
      /** The live ancestors, from the farthest reached down to the parent. */
      replyPath: string[];
    }
  | { kind: "continuation-step"; focusCurrentMessageId: string; rootMessageId: string };

export interface BackbonePosition {
  rootMessageId: string;
  depth: number;
  predecessorMessageId: string | null;
  successorMessageId: string | null;
  endpointMessageId: string;
  /** False when the chain goes on beyond the steps that were walked. */
  endpointExact: boolean;
}

export interface ReplyPosition {
  attachmentMessageId: string;
  parentMessageId: string;
  depth: number;
}

export type FlowPosition = { flowRootMessageId: string } & (
  | { role: "reply"; backbone: null; reply: ReplyPosition }
  | { role: "backbone" | "thought"; backbone: BackbonePosition; reply: null }
);

export interface FoundPlacement {
  status: "found";
  conversationId: string;
  deleted: boolean;
  conversationDeleted: boolean;
  conversationArchived: boolean;
  collapsedInto: CollapsedInto | null;
  placement: TimelinePlacement;
  flow: FlowPosition;
  /** The message that carries this one, one step up; null when it stands in the timeline itself. */
  container: string | null;
}

export type Placement = FoundPlacement | { status: "missing" };

export interface ItemWindow {
  items: TimelineItem[];
  /** The index of the item that carries the target. */
  targetIndex: number;
  targetMessageId: string;
  placement: TimelinePlacement;
}

export interface AffectedItems {
  conversationId: string | null;
  /** The item is null for a message that has none now. */
  updates: { messageId: string; item: TimelineItem | null }[];
  /** Too much has changed to patch: read the loaded window again. */
  reloadWindow: boolean;
}

export type UnavailableTargetReason = "not_found" | "deleted" | "conversation_deleted";

export interface UnavailableTarget {
  status: "unavailable";
  messageId: string;
  reason: UnavailableTargetReason;
}

export interface AvailableTarget {
  status: "available";
  messageId: string;
  conversationId: string;
  conversationArchived: boolean;
  collapsedInto: CollapsedInto | null;
}

export type MessageTarget = UnavailableTarget | AvailableTarget;

export type ConversationTarget =
  | UnavailableTarget
  | (AvailableTarget & {
      placement: TimelinePlacement;
      flow: FlowPosition;
      timelineAnchorMessageId: string | null;
    });
