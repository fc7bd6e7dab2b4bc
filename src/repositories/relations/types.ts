import type { MessageCursor, MessageWithRelation, RelationType } from "../records/types";

export interface RelationPageOptions {
  /** 1 to 200; 50 when absent. */
  limit?: number;
  after?: MessageCursor | null;
}

/** A step of a chain. A deleted step keeps its place, without its message. */
export interface ChainNode {
  messageId: string;
  available: boolean;
  message: MessageWithRelation | null;
}

export interface ContinuationChain {
  messageId: string;
  /** From the farthest predecessor read down to the direct one. */
  ancestors: ChainNode[];
  truncated: boolean;
}

export interface LineageNode extends ChainNode {
  /** 0 for the message asked for, negative before it. */
  offset: number;
}

export interface ContinuationLineage {
  messageId: string;
  conversationId: string;
  nodes: LineageNode[];
  hasMoreBefore: boolean;
  hasMoreAfter: boolean;
}

export interface ContinuationsPage {
  messageId: string;
  continuations: MessageWithRelation[];
  nextCursor: MessageCursor | null;
}

interface RepliesPage {
  conversationId: string;
  replyCount: number;
  replies: MessageWithRelation[];
  nextCursor: MessageCursor | null;
}

/** A message with its direct replies. */
export interface ReplyFocusPage extends RepliesPage {
  originMessageId: string;
  origin: MessageWithRelation | null;
  originAvailable: boolean;
}

/** A message with the replies of every depth that hang under it. */
export interface ReplyClusterPage extends RepliesPage {
  attachmentMessageId: string;
  attachment: MessageWithRelation | null;
  attachmentAvailable: boolean;
}

export interface FlowIndexCounts {
  replyRows: number;
  continuationRows: number;
}

export interface UndoMessageRelationInput {
  conversationId: string;
  sourceMessageId: string;
  relationType: RelationType;
  /** The target that the user saw the link point to. */
  expectedTargetMessageId: string;
}
