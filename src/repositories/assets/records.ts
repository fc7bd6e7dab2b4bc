import type { AssetKind } from "@/domain";

/** The record of one attachment payload; its bytes live in private storage under `storageKey`. */
export interface Asset {
  id: string;
  kind: AssetKind;
  mimeType: string;
  displayName: string;
  sizeBytes: number;
  width: number | null;
  height: number | null;
  durationMs: number | null;
  storageKey: string;
  createdAt: number;
  /** Only on a message's attachment that has one. */
  caption?: string;
  /** Only on a message's attachment: that message, and the place there, which an edited copy takes over. */
  messageId?: string;
  position?: number;
}

export interface AssetRegisterInput {
  kind: AssetKind;
  mimeType: string;
  displayName: string;
  sizeBytes: number;
  width?: number | null;
  height?: number | null;
  durationMs?: number | null;
  storageKey: string;
  createdAt?: number;
}

export interface AssetKindUsage {
  kind: AssetKind;
  count: number;
  bytes: number;
}

export interface ConversationAssetUsage {
  conversationId: string;
  title: string | null;
  archived: boolean;
  count: number;
  bytes: number;
}

export interface ConversationAsset {
  asset: Asset;
  messageId: string;
  messageCreatedAt: number;
}

export interface ReplaceMessageAssetInput {
  messageId: string;
  assetId: string;
  replacementId: string;
  /** Left out, the caption stays; null removes it. With a caption, the replacement may be the asset itself. */
  caption?: string | null;
}

/** What an undo has to put back. */
export interface ReplacedMessageAsset {
  previousEditedAt: number | null;
  /** The edited time that the swap gave. If the message has another one by then, that one stays. */
  editedAt: number;
  /** Only when a caption was given. */
  previousCaption?: string | null;
}

/** Without `editedAt`, the message gets its previous edited time back whatever has become of it since. */
export interface UndoReplaceMessageAssetInput extends Partial<ReplacedMessageAsset> {
  messageId: string;
  editedId: string;
  originalId: string;
  previousEditedAt: number | null;
}
