/** A message keeps only its last edit time, so it counts as edited on one day at most. */
export interface ActivityCounts {
  created: number;
  edited: number;
}

export interface ActivityOptions {
  /** When given and not empty, only this conversation's messages count. */
  conversationId?: string | null;
}

export interface ConversationActivity extends ActivityCounts {
  conversationId: string;
  title: string | null;
  /** The message of the conversation's earliest activity on the day. */
  messageId: string;
}

export interface ActivityDaySummary extends ActivityCounts {
  conversationCount: number;
  replies: number;
  continues: number;
  merges: number;
  /** The busiest first. */
  conversations: ConversationActivity[];
}

export interface ConversationTotals {
  messageCount: number;
  editedCount: number;
  firstAt: number | null;
  lastAt: number | null;
}

export interface ConversationLink {
  messageId: string;
  url: string;
  host: string;
  createdAt: number;
}
