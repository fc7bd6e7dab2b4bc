import type { MergeMode, TextMark } from "@/domain";
import type { MessageWithRelation } from "../records/types";

export interface MergeInput {
  conversationId: string;
  sourceMessageIds: readonly string[];
  /** The combined message's text; typed syntax in it is resolved. */
  text: string;
  /** What the text was before the person changed it. Markers that stood in it already stay as they are. */
  prefilledText?: string;
  marks?: readonly TextMark[];
  mode?: MergeMode;
  /** "selection" keeps the sources in the order given; the default is the order of their creation. */
  sourceOrder?: "chronological" | "selection";
}

export interface MergeResult {
  mergeId: string;
  mode: MergeMode;
  message: MessageWithRelation;
  sourceMessageIds: string[];
}

export interface UndoMergeResult {
  mergeId: string;
  conversationId: string;
  destinationMessageId: string;
  sourceMessageIds: string[];
}

export interface MergeProvenanceSource {
  messageId: string;
  position: number;
  available: boolean;
  message: MessageWithRelation | null;
}

/** What a combined message was made of. */
export interface MergeProvenance {
  mergeId: string;
  mode: MergeMode;
  destinationMessageId: string;
  conversationId: string;
  createdAt: number;
  /** The combined message is not deleted. */
  active: boolean;
  sources: MergeProvenanceSource[];
}
