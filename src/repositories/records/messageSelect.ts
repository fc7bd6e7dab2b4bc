import { REPLY_EXCERPT_CHARS } from "@/domain";
import { mediaPreviewSql } from "./mediaPreview";
import { MESSAGE_COLUMNS } from "./rows";
import type { RelationType } from "./types";

/** A scalar subquery: the merge that has the message as a source and whose combined message is live. */
export function activeMergeIdOf(messageId: string): string {
  return `(SELECT active_source.merge_id FROM message_merge_sources active_source
    JOIN message_merges active ON active.id = active_source.merge_id
    JOIN messages active_destination ON active_destination.id = active.destination_message_id
    WHERE active_source.source_message_id = ${messageId} AND active_destination.deleted_at_ms IS NULL LIMIT 1)`;
}

/** A condition: the message is hidden inside a live combined message. */
export function isCollapsedSource(messageId: string): string {
  return `EXISTS (SELECT 1 FROM message_merges collapsing
    WHERE collapsing.id = ${activeMergeIdOf(messageId)} AND collapsing.mode = 'collapse')`;
}

/** A condition: the message replies to, or continues, another one. */
export function hasRelationSql(messageId: string, type: RelationType): string {
  return `EXISTS (SELECT 1 FROM message_relations own_link
    WHERE own_link.source_message_id = ${messageId} AND own_link.relation_type = '${type}')`;
}

/** FROM and WHERE over the live messages, under the alias, that reply to or continue the message. */
export function liveSourcesSql(alias: string, messageId: string, type: RelationType): string {
  return `FROM message_relations ${alias}_link
    JOIN messages ${alias} ON ${alias}.id = ${alias}_link.source_message_id
    WHERE ${alias}_link.target_message_id = ${messageId} AND ${alias}_link.relation_type = '${type}'
      AND ${alias}.deleted_at_ms IS NULL`;
}

export function excerptSql(alias: string): string {
  return `substr(${alias}.text, 1, ${REPLY_EXCERPT_CHARS})`;
}

/** A condition on `m`: its conversation isn't in the trash. */
export const IN_LIVE_CONVERSATION = `EXISTS (SELECT 1 FROM conversations home
  WHERE home.id = m.conversation_id AND home.deleted_at_ms IS NULL)`;

/** A condition of the message select: `m` isn't hidden inside a live combined message. */
export const NOT_COLLAPSED = "merged_into.mode IS NOT 'collapse'";

function relationJoins(type: RelationType): string {
  return `LEFT JOIN message_relations ${type}_link
      ON ${type}_link.source_message_id = m.id AND ${type}_link.relation_type = '${type}'
    LEFT JOIN messages ${type}_target ON ${type}_target.id = ${type}_link.target_message_id
    LEFT JOIN message_flow_index ${type}_flow ON ${type}_flow.message_id = m.id AND ${type}_flow.flow_kind = '${type}'`;
}

/** Gives `m` its links, their targets and flow rows (`reply_link`, `reply_target`, `reply_flow`…) and its merges. */
export const MESSAGE_JOINS = `${relationJoins("reply")} ${relationJoins("continuation")}
  LEFT JOIN message_merges own_merge ON own_merge.destination_message_id = m.id
  LEFT JOIN message_merges merged_into ON merged_into.id = ${activeMergeIdOf("m.id")}`;

function relationColumns(type: RelationType, countName: string): string {
  const target = `${type}_target`;
  const available = `${target}.id IS NOT NULL AND ${target}.deleted_at_ms IS NULL`;
  const marks = `(SELECT json_group_array(json_array(quoted.start_utf16,
      min(quoted.end_utf16, ${REPLY_EXCERPT_CHARS}), quoted.mark_type))
    FROM message_text_marks quoted
    WHERE quoted.message_id = ${target}.id AND quoted.start_utf16 < ${REPLY_EXCERPT_CHARS})`;
  return `${type}_link.target_message_id AS ${type}_target_id,
    (${available}) AS ${type}_available,
    CASE WHEN ${available} THEN ${excerptSql(target)} END AS ${type}_excerpt,
    CASE WHEN ${available} THEN ${marks} END AS ${type}_marks_json,
    CASE WHEN ${available} THEN ${mediaPreviewSql(`${target}.id`)} END AS ${type}_media_json,
    (SELECT count(*) ${liveSourcesSql("counted", "m.id", type)}) AS ${countName}`;
}

const STANDARD_COLUMNS = `${MESSAGE_COLUMNS.replace(/\w+/g, "m.$& AS $&")},
  ${relationColumns("reply", "direct_reply_count")},
  ${relationColumns("continuation", "continuation_count")},
  (SELECT count(*) FROM message_assets extra WHERE extra.message_id = m.id) AS ex_assets,
  (SELECT count(*) FROM message_text_marks extra WHERE extra.message_id = m.id) AS ex_marks,
  (SELECT count(*) FROM message_merge_sources part
    JOIN messages part_message ON part_message.id = part.source_message_id AND part_message.deleted_at_ms IS NULL
    WHERE part.merge_id = own_merge.id
      AND (EXISTS (SELECT 1 FROM message_assets extra WHERE extra.message_id = part.source_message_id)
        OR EXISTS (SELECT 1 FROM message_merges extra WHERE extra.destination_message_id = part.source_message_id))
  ) AS ex_merged,
  own_merge.id AS merge_id,
  own_merge.mode AS merge_mode,
  (SELECT count(*) FROM message_merge_sources part WHERE part.merge_id = own_merge.id) AS merge_source_count,
  (SELECT count(*) FROM message_merge_sources part
    JOIN messages part_message ON part_message.id = part.source_message_id AND part_message.deleted_at_ms IS NULL
    WHERE part.merge_id = own_merge.id) AS merge_live_count,
  merged_into.id AS merged_into_merge_id,
  merged_into.mode AS merged_into_mode,
  merged_into.destination_message_id AS merged_into_destination_id,
  reply_flow.point_message_id AS reply_attachment_id,
  reply_flow.depth AS reply_attachment_depth,
  continuation_flow.point_message_id AS backbone_root_id,
  continuation_flow.depth AS backbone_depth`;

/**
 * The select of every message read, for `toMessageWithRelation`. Callers append WHERE, ORDER BY and LIMIT.
 * Extra columns end with a comma and a blank; the source names the messages table `m`.
 */
export function messageWithRelationSelect(extraColumns = "", from = "messages m", extraJoins = ""): string {
  return `SELECT ${extraColumns}${STANDARD_COLUMNS} FROM ${from} ${MESSAGE_JOINS} ${extraJoins}`;
}

export const MESSAGE_WITH_RELATION_SELECT = messageWithRelationSelect();
