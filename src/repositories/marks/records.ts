import type { MediaPreview } from "../records/types";

export type MessageMarkKind = "favorite" | "pin";

export interface MarkedMessage {
  messageId: string;
  conversationId: string;
  text: string | null;
  createdAt: number;
  markedAt: number;
  /** Of the combination that made the message, as long as one of its originals can return. */
  mergeId: string | null;
  /** Only when the message has live attachments. */
  media?: MediaPreview;
}

export interface ConversationMarks {
  /** The most recently marked first. */
  favorites: MarkedMessage[];
  /** In the order of the conversation. */
  pins: MarkedMessage[];
}
