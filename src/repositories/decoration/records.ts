export type ConversationAvatar =
  { kind: "image"; assetId: string; storageKey: string } | { kind: "color"; color: string };

export interface Tag {
  id: string;
  name: string;
  /** A palette name or a custom colour. */
  color: string;
}

/** Everything that a conversation's header and its card draw around the timeline. */
export interface ChatChrome {
  backgroundStorageKey: string | null;
  avatar: ConversationAvatar | null;
  /** In the order in which they were added to the conversation. */
  tags: Tag[];
  title: string | null;
  archived: boolean;
  pinned: boolean;
}

/** A range of a message's text that names another message by its heading. */
export interface Mention {
  start: number;
  end: number;
  targetMessageId: string;
  label: string;
}

export interface MentionView extends Mention {
  /** The target's conversation; null when the target is gone. */
  conversationId: string | null;
  /** What the target's first heading reads today. */
  currentLabel: string | null;
  available: boolean;
}

export interface HeadingMatch {
  messageId: string;
  conversationId: string;
  conversationTitle: string | null;
  label: string;
}
