import type { TextMark } from "@/domain";
import type { MessageWithRelation } from "../records/types";

export interface CreateMessageInput {
  id?: string;
  conversationId: string;
  authorId: string;
  text: string;
  createdAt?: number;
}

export interface MessageWindow {
  messages: MessageWithRelation[];
  targetIndex: number;
}

/** The draft that a send uses up, where that isn't the conversation's compose draft. */
export type ConsumedDraft =
  | { kind: "none" }
  | { kind: "focus"; originMessageId: string }
  | { kind: "continue-focus"; targetMessageId: string };

export interface SendMessageInput {
  /** The message's own id, for a caller that must be able to look for it after a crash. */
  id?: string;
  conversationId: string;
  /** With its typed syntax already resolved into `marks`. */
  text: string;
  marks?: readonly TextMark[];
  assetIds?: readonly string[];
  /** Keyed by asset id. */
  assetCaptions?: Readonly<Record<string, string>>;
  replyToMessageId?: string;
  continueFromMessageId?: string;
  draft?: ConsumedDraft;
}

export interface EditMessageInput {
  messageId: string;
  text: string;
  /** Without a list, the stored marks are carried across the change. */
  marks?: readonly TextMark[];
}
