import type { DomainEventBus } from "@/domain";
import type { ComposerDraftStore } from "@/drafts/store";
import type {
  ConversationEventRepository,
  ConversationNavigationRepository,
  DatabaseClient,
  RelationRepository,
  TimelineProjectionRepository,
} from "@/repositories/client";

type Conversations = DatabaseClient["conversations"];
type ConversationChange =
  | "renameConversation"
  | "pinConversation"
  | "unpinConversation"
  | "archiveConversation"
  | "unarchiveConversation";

type Commands = Pick<DatabaseClient, "sendMessage" | "editMessage" | "deleteMessage"> &
  Partial<
    Pick<DatabaseClient, "deriveExcerpt" | "markExcerpt" | "undoMessageRelation" | "duplicateConversation">
  >;

/** The screen offers an action only when the command behind it is given. Keep every input's identity. */
export interface ConversationScreenProps extends Commands {
  /** A screen serves one conversation for its whole life: give it this id as its `key`. */
  conversationId: string;
  localUserId: string;
  events: DomainEventBus;
  composerDrafts: ComposerDraftStore;
  conversationRepository: Pick<Conversations, "getConversation"> &
    Partial<Pick<Conversations, ConversationChange>>;
  messageRepository: Pick<DatabaseClient["messages"], "getMessage" | "getLatestMessages">;
  timelineRepository: TimelineProjectionRepository;
  conversationEvents?: ConversationEventRepository;
  navigationRepository?: ConversationNavigationRepository;
  /** Without it no focus opens: a reply or continuation is written in the composer itself. */
  relationRepository?: RelationRepository;
  moveToTrash?(conversationId: string): Promise<void>;
  /** The composer may open. */
  composerEnabled?: boolean;
  /** The screen is the top one. */
  active?: boolean;
  /** The message to open at. */
  targetMessageId?: string;
  onTargetElsewhere?(conversationId: string, messageId: string): void;
  onListLoad?(): void;
  /** Called once, when everything of the first picture stands in its place. */
  onPresentationReady?(): void;
}
