import type { Conversation, MessageWithRelation } from "../records/types";

/** A selected stretch of a message. `excerpt` must still stand at its offsets when the command runs. */
export interface MessageExcerpt {
  messageId: string;
  start: number;
  end: number;
  excerpt: string;
}

export interface DeriveExcerptInput extends MessageExcerpt {
  title?: string | null;
}

export interface MoveExcerptInput extends DeriveExcerptInput {
  /** Null for a new conversation; only then is the title used. */
  destinationConversationId: string | null;
}

export interface DeriveAssetExcerptInput {
  assetId: string;
  excerpt: string;
  title?: string | null;
}

export interface AssetExcerptResult {
  conversation: Conversation;
  message: MessageWithRelation;
}

export interface ExcerptResult extends AssetExcerptResult {
  /** The message that the excerpt came from, as it is afterwards. */
  source: MessageWithRelation | null;
}
