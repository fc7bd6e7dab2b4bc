import type { MessageViewModel } from "@/message/messageViewModel";
import type { Asset, RelationSummary, RelationType } from "@/repositories/client";

const MORNING = new Date(2025, 3, 12, 9, 5).getTime();

/** An own message with nothing but its text, which is also its id. */
export function sampleMessage(text: string, rest: Partial<MessageViewModel> = {}): MessageViewModel {
  return {
    id: text,
    text,
    createdAt: MORNING,
    editedAt: null,
    isDeleted: false,
    isOwn: true,
    isGuide: false,
    relation: null,
    directReplyCount: 0,
    continuation: null,
    continuationCount: 0,
    merge: null,
    mergedInto: null,
    ...rest,
  };
}

/** A null excerpt stands for an original that is gone. */
export function sampleQuote(type: RelationType, targetExcerpt: string | null): RelationSummary {
  return { type, targetMessageId: "original", targetAvailable: targetExcerpt !== null, targetExcerpt };
}

export function sampleAsset(rest: Partial<Asset> = {}): Asset {
  return {
    id: "photo",
    kind: "image",
    mimeType: "image/jpeg",
    displayName: "Tram.jpg",
    sizeBytes: 480_000,
    width: 4000,
    height: 3000,
    durationMs: null,
    storageKey: "photo",
    createdAt: MORNING,
    ...rest,
  };
}
