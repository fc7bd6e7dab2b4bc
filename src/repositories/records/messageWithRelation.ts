/*
 * Turns one flat row of the joined select into a message record with nested links.
 * `toMessageWithRelation` starts from the plain message, reads the reply and continuation columns
 * through one helper that picks them by prefix, and folds the merge, attachment and backbone
 * columns into objects or null. It also files which extras the row reported in a module-level weak
 * map, which `extrasHint` reads back by object identity.
 */
import { type MergeMode, parseMarks } from "@/domain";
import { parseMediaPreview } from "./mediaPreview";
import { type MessageRow, toMessage } from "./rows";
import type { MessageWithRelation, RelationSummary, RelationType } from "./types";

type RelationColumns = Record<
  `${RelationType}_${"target_id" | "excerpt" | "marks_json" | "media_json"}`,
  string | null
> &
  Record<`${RelationType}_available`, number>;

/** A row of `messageWithRelationSelect`. */
export interface MessageWithRelationRow extends MessageRow, RelationColumns {
  direct_reply_count: number;
  continuation_count: number;
  ex_assets: number;
  ex_marks: number;
  ex_merged: number;
  merge_id: string | null;
  merge_mode: MergeMode | null;
  merge_source_count: number;
  merge_live_count: number;
  merged_into_merge_id: string | null;
  merged_into_mode: MergeMode | null;
  merged_into_destination_id: string | null;
  reply_attachment_id: string | null;
  reply_attachment_depth: number | null;
  backbone_root_id: string | null;
  backbone_depth: number | null;
}

export interface ExtrasHint {
  assets: boolean;
  marks: boolean;
  merged: boolean;
}

/**
 * Keyed by the record object itself, so the hint adds no field to the record and can be collected
 * with it. A spread or a clone is a different key and finds no hint.
 */
const hints = new WeakMap<MessageWithRelation, ExtrasHint>();

/** Which extras a record fresh from the select has. Any other record has no hint and may have them all. */
export function extrasHint(message: MessageWithRelation): ExtrasHint | undefined {
  return hints.get(message);
}

function toRelationSummary(row: RelationColumns, type: RelationType): RelationSummary | null {
  const targetMessageId = row[`${type}_target_id`];
  if (targetMessageId === null) return null;
  // An unavailable target keeps its id but gives up its excerpt, marks and media, even if the row
  // carries them.
  if (row[`${type}_available`] !== 1) {
    return { type, targetMessageId, targetAvailable: false, targetExcerpt: null };
  }
  const targetExcerpt = row[`${type}_excerpt`];
  // Marks are parsed against the excerpt that is shown, with a null excerpt read as empty text.
  // Empty marks and missing media leave their keys out altogether instead of setting them to
  // undefined.
  const targetMarks = parseMarks(row[`${type}_marks_json`], targetExcerpt ?? "");
  const targetMedia = parseMediaPreview(row[`${type}_media_json`]);
  return {
    type,
    targetMessageId,
    targetAvailable: true,
    targetExcerpt,
    ...(targetMarks.length > 0 && { targetMarks }),
    ...(targetMedia && { targetMedia }),
  };
}

export function toMessageWithRelation(row: MessageWithRelationRow): MessageWithRelation {
  // Fills in the object that `toMessage` has just built. Each nested object needs all its nullable
  // columns: a merge id without a mode gives null, as does an attachment without a depth. Three
  // sources with none live give `sourceCount` 3 and `originalsGone` true.
  const message = Object.assign(toMessage(row), {
    relation: toRelationSummary(row, "reply"),
    directReplyCount: row.direct_reply_count,
    continuation: toRelationSummary(row, "continuation"),
    continuationCount: row.continuation_count,
    merge:
      row.merge_id === null || row.merge_mode === null
        ? null
        : {
            mergeId: row.merge_id,
            mode: row.merge_mode,
            sourceCount: row.merge_source_count,
            originalsGone: row.merge_live_count === 0,
          },
    mergedInto:
      row.merged_into_merge_id === null ||
      row.merged_into_mode === null ||
      row.merged_into_destination_id === null
        ? null
        : {
            mergeId: row.merged_into_merge_id,
            mode: row.merged_into_mode,
            destinationMessageId: row.merged_into_destination_id,
          },
    replyAttachment:
      row.reply_attachment_id === null || row.reply_attachment_depth === null
        ? null
        : { attachmentMessageId: row.reply_attachment_id, depth: row.reply_attachment_depth },
    backbone:
      row.backbone_root_id === null || row.backbone_depth === null
        ? null
        : { rootMessageId: row.backbone_root_id, depth: row.backbone_depth },
  });
  // The key has to be the very object that is returned, or `extrasHint` would find nothing for the
  // caller's record.
  hints.set(message, { assets: row.ex_assets !== 0, marks: row.ex_marks !== 0, merged: row.ex_merged !== 0 });
  return message;
}
