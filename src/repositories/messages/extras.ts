/*
 * Completes message records with what lives in other tables: attachments, text marks and, for
 * combined messages, the attachments of their sources. A query's rows become records,
 * loadMessageExtras gathers the extras for the whole list into maps, and withExtras puts them onto
 * each message by id. Reading by list keeps the number of statements from growing with the number
 * of messages.
 */
import type { SqlDriver, SqlParam } from "@/database";
import type { TextMark } from "@/domain";
import { readMessageAssets } from "../assets/attachments";
import type { Asset } from "../assets/records";
import {
  type ExtrasHint,
  extrasHint,
  type MessageWithRelationRow,
  toMessageWithRelation,
} from "../records/messageWithRelation";
import type { MessageWithRelation, SourceAssets } from "../records/types";
import { LIST, toList } from "../sqlList";
import { readMessageTextMarks } from "./textMarks";

/** What doesn't fit into a message's own row, keyed by message id. */
export interface MessageExtras {
  assets: Map<string, Asset[]>;
  marks: Map<string, TextMark[]>;
  mergedAssets: Map<string, SourceAssets[]>;
}

/**
 * Only an explicit false rules a message out. One without a hint gives undefined and is looked up,
 * so a missing hint costs a read but loses nothing. Repeated ids are asked for once.
 */
function idsThatMayHave(extra: keyof ExtrasHint, messages: readonly MessageWithRelation[]): string[] {
  const candidates = messages.filter((message) => extrasHint(message)?.[extra] !== false);
  return [...new Set(candidates.map((message) => message.id))];
}

interface SourceRow {
  destinationId: string;
  sourceId: string;
  text: string;
  combined: number;
}

/** For each source with attachments. A source that was itself combined brings those of its own sources. */
async function readMergedAssets(
  driver: SqlDriver,
  destinationIds: string[],
): Promise<Map<string, SourceAssets[]>> {
  const byDestination = new Map<string, SourceAssets[]>();
  // Besides sparing the query, this ends the recursion below once no source on a level is itself
  // combined.
  if (destinationIds.length === 0) return byDestination;
  // The join leaves out deleted sources, and with them whatever they were combined from. The order
  // by position is what keeps each destination's list in merge order.
  const pairs = await driver.getAllAsync<SourceRow>(
    `SELECT merge.destination_message_id AS destinationId, part.source_message_id AS sourceId,
       coalesce(source.text, '') AS text,
       EXISTS (SELECT 1 FROM message_merges WHERE destination_message_id = part.source_message_id) AS combined
     FROM message_merges merge
     JOIN message_merge_sources part ON part.merge_id = merge.id
     JOIN messages source ON source.id = part.source_message_id AND source.deleted_at_ms IS NULL
     WHERE merge.destination_message_id IN ${LIST}
     ORDER BY merge.destination_message_id, part.position`,
    [toList(destinationIds)],
  );
  const assetsBySource = await readMessageAssets(driver, [...new Set(pairs.map((pair) => pair.sourceId))]);
  // One call covers all combined sources of this level, so the statements grow with the depth of
  // nesting and not with the number of merges.
  const nested = await readMergedAssets(
    driver,
    pairs.filter((pair) => pair.combined).map((pair) => pair.sourceId),
  );
  for (const { destinationId, sourceId, text } of pairs) {
    const assets = assetsBySource.get(sourceId);
    // If A was made of B and C, and C of D, with a photo on each of B, C and D, then A lists B, C,
    // D: a source's own attachments come before those nested in it. A source without attachments
    // adds no entry of its own.
    const sources = [
      ...(byDestination.get(destinationId) ?? []),
      ...(assets ? [{ messageId: sourceId, text, assets }] : []),
      ...(nested.get(sourceId) ?? []),
    ];
    // Without an entry the map answers undefined, and withExtras then leaves the field off instead
    // of setting an empty list.
    if (sources.length > 0) byDestination.set(destinationId, sources);
  }
  return byDestination;
}

/** Reads the extras of a whole list in a few statements, and none for what a hint rules out. */
export async function loadMessageExtras(
  driver: SqlDriver,
  list: readonly (MessageWithRelation | null | undefined)[],
): Promise<MessageExtras> {
  const messages = list.filter((message) => message != null);
  // A message that isn't the result of a merge has no sources to look up, whatever its hint says.
  const combined = messages.filter((message) => message.merge !== null);
  return {
    assets: await readMessageAssets(driver, idsThatMayHave("assets", messages)),
    marks: await readMessageTextMarks(driver, idsThatMayHave("marks", messages)),
    mergedAssets: await readMergedAssets(driver, idsThatMayHave("merged", combined)),
  };
}

/** A copy that carries its extras; the message itself when it has none. */
export function withExtras(message: MessageWithRelation, extras: MessageExtras): MessageWithRelation {
  const assets = extras.assets.get(message.id);
  const marks = extras.marks.get(message.id);
  const mergedAssets = extras.mergedAssets.get(message.id);
  if (!assets && !marks && !mergedAssets) return message;
  return {
    ...message,
    ...(assets && { assets }),
    ...(marks && { marks }),
    ...(mergedAssets && { mergedAssets }),
  };
}

export async function decorateMessages(
  driver: SqlDriver,
  messages: readonly MessageWithRelation[],
): Promise<MessageWithRelation[]> {
  const extras = await loadMessageExtras(driver, messages);
  // Keeps the order and length of the input, which callers that page through messages depend on.
  return messages.map((message) => withExtras(message, extras));
}

/** Runs a query over the message select and answers its rows as decorated records. */
export async function queryMessages(
  driver: SqlDriver,
  sql: string,
  params: readonly SqlParam[],
): Promise<MessageWithRelation[]> {
  const rows = await driver.getAllAsync<MessageWithRelationRow>(sql, params);
  return decorateMessages(driver, rows.map(toMessageWithRelation));
}
