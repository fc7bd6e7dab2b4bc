import type { TextMark } from "@/domain";
import type { Content } from "@/drafts/content";
import type { MessageAction, MessageActionId } from "@/message/actions";
import type { Asset } from "@/repositories/client";
import type { EditedImageFile } from "../editing/renderImage";

/** What has an attachment's place in its message by now: an edit, or its undo, may have put another file there. */
export const inPlaceOf = (
  { messageId, position }: Pick<Asset, "messageId" | "position">,
  attached: readonly Asset[] | undefined,
) => attached?.find((asset) => asset.messageId === messageId && asset.position === position);

export interface ViewerMessage {
  id: string;
  /** Empty when the message has none. */
  text: string;
  marks: readonly TextMark[];
  /** Its own, as they are now. */
  assets: readonly Asset[];
  createdAt: number;
  /** What a deletion takes away beside them. An original of a combined message leaves that one in place. */
  holds: { text: boolean; isOriginal: boolean };
}

/** Answers null for a message that is missing or deleted. */
export type LoadViewerMessage = (messageId: string) => Promise<ViewerMessage | null>;

/**
 * The conversation screen's side of the viewer, which never touches a message itself. The viewer offers only
 * what its host has. An operation that returns a promise has shown a failure before it rejects.
 */
export interface MediaViewerHost {
  openMessage(messageId: string): void;
  actionsFor?(messageId: string): Promise<readonly MessageAction[]>;
  runAction?(messageId: string, action: MessageActionId): void;
  /** Each brings an edit button, and is called after the viewer has closed. A staged attachment has no message. */
  editImage?(asset: Asset): void;
  editVideo?(asset: Asset): void;
  /** For a photo that was edited on the media stage, over the viewer. */
  saveEditedImage?(asset: Asset, file: EditedImageFile): void;
  setBackground?(asset: Asset): void;
  /** Changes the message's text or, with an asset, that attachment's own caption. */
  saveCaption?(messageId: string, typed: Content, asset?: Asset): Promise<void>;
  sendReply?(messageId: string, text: string): Promise<void>;
  /**
   * To call at each change of a message's text, of a reply or, with an asset, of that attachment's own caption, and with
   * null once that was saved or given up. The asset has its caption as it is stored.
   */
  keepTyped?(messageId: string, kind: "caption" | "reply", typed: Content | null, asset?: Asset): void;
  /** What an earlier page was writing as that attachment's own caption. From now on `keepTyped` says what becomes of it. */
  takeTypedCaption?(asset: Asset): string | undefined;
  deleteMessage?(messageId: string): Promise<void>;
  openGallery?(): void;
  /** The conversation's attachments, newest message first, and in their order within a message. */
  media?(): Promise<readonly Asset[]>;
}
