import type { ReactNode } from "react";
import type { DomainEventBus } from "@/domain";
import type { ComposerDraftStore } from "@/drafts/store";
import type { EditedImageFile } from "@/media/editing/renderImage";
import type { AttachmentTrayItem } from "@/media/tray/attachmentTray";
import type { VideoEditResult } from "@/platform/video/protocol";
import type { EditMessageInput, Message, MessageWithRelation, SendMessageInput } from "@/repositories/client";
import type { TextToolsStore } from "./textTools/textToolsStore";

export type MessageLoader = (
  messageId: string,
) => Promise<Pick<Message, "conversationId" | "text" | "deletedAt"> | null>;

export interface ComposerProps {
  conversationId: string;
  drafts: ComposerDraftStore;
  sendMessage(input: SendMessageInput): Promise<MessageWithRelation>;
  editMessage(input: Required<EditMessageInput>): Promise<Message>;
  /** Reads the message that is replied to or continued. */
  loadMessage: MessageLoader;
  /** Keeps that message's excerpt fresh. */
  events?: DomainEventBus;
  /** The space kept below the composer. */
  bottomInset: number;
  /** The screen that holds the composer is the active one. */
  active?: boolean;
  /** The composer takes the whole height of its parent, which must be a flex column. */
  expanded?: boolean;
  /** Without it the composer offers neither to expand nor to collapse. */
  onExpandedChange?(expanded: boolean): void;
  /** Every change of the value asks the field to take the focus. */
  focusRequest?: number;
  /** The host shows the edited message itself, so no bar says that an edit runs. */
  editContextInFocus?: boolean;
  /** The composer stands in a reply or continue focus. */
  contextual?: boolean;
  /** An edit is drawn as a message bubble. */
  editBubble?: boolean;
  /** The host's control at the leading edge. Without it the composer draws a "+" that expands. */
  toolsTrigger?: ReactNode;
  onMessageSent?(message: MessageWithRelation): void;
  /** A message that waited for its files wasn't sent, and the composer has gone meanwhile and can't say so. */
  onSentInVain?(): void;
  attachments?: readonly AttachmentTrayItem[];
  onRemoveAttachment?(assetId: string): void;
  /**
   * Takes over the edited copy of a photo, or none when only its caption has changed. Without it a tap on a
   * photo shows it, and nothing is edited.
   */
  onEditAttachment?(original: AttachmentTrayItem, file: EditedImageFile | null): Promise<void>;
  /** The same for a video that was changed on the media stage. */
  onTrimAttachment?(original: AttachmentTrayItem, result: VideoEditResult): Promise<void>;
  /** A waiting photo is to become the conversation's background. */
  onBackground?(item: AttachmentTrayItem): void;
  /** The attachments that a send consumed. */
  onAttachmentsSent?(assetIds: readonly string[]): void;
  /** Without it a picture on the clipboard isn't pasted. */
  onPasteImages?(pictures: readonly Blob[]): void;
  textTools?: TextToolsStore;
}
