import type { AssetKind, MergeMode, TextMark } from "@/domain";
import type { Asset } from "../assets/records";

export interface Conversation {
  id: string;
  title: string | null;
  pinnedAt: number | null;
  archivedAt: number | null;
  createdAt: number;
  updatedAt: number;
  lastActivityAt: number;
  deletedAt: number | null;
  /** Present only on a copy of another conversation. */
  duplicatedAt?: number;
}

export interface Message {
  id: string;
  conversationId: string;
  authorId: string;
  /** The empty text when the message has only attachments. */
  text: string | null;
  createdAt: number;
  updatedAt: number;
  editedAt: number | null;
  deletedAt: number | null;
}

/** A position in a conversation's order: by creation time, then by id. */
export interface MessageCursor {
  createdAt: number;
  id: string;
}

/** One local day; the end is excluded. */
export interface DayRange {
  startInstant: number;
  endInstant: number;
}

/** A message's live attachments, named by the first of them. */
export interface MediaPreview {
  kind: AssetKind;
  count: number;
  name: string;
  /** The storage key of the first attachment, when that is an image or a GIF. */
  thumbKey?: string;
  /** Present when the kinds differ: "any" when a document is among them. */
  mixed?: "any" | "visual";
}

export type RelationType = "reply" | "continuation";

/** What a message quotes of the message that it answers or continues. */
export interface RelationSummary {
  type: RelationType;
  targetMessageId: string;
  targetAvailable: boolean;
  targetExcerpt: string | null;
  targetMarks?: TextMark[];
  targetMedia?: MediaPreview;
}

export interface MergeSummary {
  mergeId: string;
  mode: MergeMode;
  /** Deleted sources count too. */
  sourceCount: number;
  /** Every source has been deleted, so their text stands only in the combined message. */
  originalsGone?: boolean;
}

export interface MergedInto {
  mergeId: string;
  mode: MergeMode;
  destinationMessageId: string;
}

/** The attachments of one source of a combined message. */
export interface SourceAssets {
  messageId: string;
  /** What the source says beside them. */
  text: string;
  assets: Asset[];
}

export interface MessageWithRelation extends Message {
  relation: RelationSummary | null;
  directReplyCount: number;
  continuation: RelationSummary | null;
  continuationCount: number;
  /** Set on a combined message. */
  merge: MergeSummary | null;
  /** Set on a source of a merge whose combined message is live. */
  mergedInto: MergedInto | null;
  replyAttachment: { attachmentMessageId: string; depth: number } | null;
  backbone: { rootMessageId: string; depth: number } | null;
  assets?: Asset[];
  marks?: TextMark[];
  /** On a combined message: those of each live source that has any. */
  mergedAssets?: SourceAssets[];
}

export type DraftMode = "compose" | "reply" | "continue";

export interface Draft {
  conversationId: string;
  mode: DraftMode;
  targetMessageId: string | null;
  text: string | null;
  marksJson: string | null;
  createdAt: number;
  updatedAt: number;
}

export interface EditSession {
  conversationId: string;
  messageId: string;
  text: string;
  marksJson: string | null;
  createdAt: number;
  updatedAt: number;
}

/** Focus drafts say "continue" where relations say "continuation". */
export type FocusDraftKind = "reply" | "continue";

export interface FocusDraft {
  conversationId: string;
  kind: FocusDraftKind;
  originMessageId: string;
  text: string;
  marksJson: string | null;
  createdAt: number;
  updatedAt: number;
}
