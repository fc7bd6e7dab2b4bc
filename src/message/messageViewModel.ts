import { GUIDE_AUTHOR_ID } from "@/domain";
import type { MessageCursor, MessageWithRelation } from "@/repositories/client";

type TakenOver =
  | "id"
  | "createdAt"
  | "editedAt"
  | "relation"
  | "directReplyCount"
  | "continuation"
  | "continuationCount"
  | "merge"
  | "mergedInto"
  | "assets"
  | "marks"
  | "mergedAssets";

/** What every view of a message draws. A value: a changed message yields a new one. */
export interface MessageViewModel extends Pick<MessageWithRelation, TakenOver> {
  text: string;
  isDeleted: boolean;
  isOwn: boolean;
  isGuide: boolean;
}

/** A list that wasn't loaded stays absent, and a loaded empty one stays empty. */
export function toMessageViewModel(message: MessageWithRelation, localUserId: string): MessageViewModel {
  const { assets, marks, mergedAssets } = message;
  return {
    id: message.id,
    text: message.text ?? "",
    createdAt: message.createdAt,
    editedAt: message.editedAt,
    isDeleted: message.deletedAt !== null,
    isOwn: message.authorId === localUserId,
    isGuide: message.authorId === GUIDE_AUTHOR_ID,
    relation: message.relation,
    directReplyCount: message.directReplyCount,
    continuation: message.continuation,
    continuationCount: message.continuationCount,
    merge: message.merge,
    mergedInto: message.mergedInto,
    ...(assets && { assets }),
    ...(marks && { marks }),
    ...(mergedAssets && { mergedAssets }),
  };
}

export function toMessageCursor({ createdAt, id }: MessageCursor): MessageCursor {
  return { createdAt, id };
}
