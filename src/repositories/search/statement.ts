import { MARK_PREFIX_END, MAX_MARKS_PER_DOCUMENT, type ParsedSearchQuery, type SqlParam } from "@/database";
import { clamp } from "../paging";
import { activeMergeIdOf } from "../records/messageSelect";
import { toList } from "../sqlList";
import type { SearchOptions } from "./records";

const DEFAULT_LIMIT = 30;

const MAX_LIMIT = 100;

export function searchLimit(limit: number | undefined): number {
  return clamp(limit ?? DEFAULT_LIMIT, 1, MAX_LIMIT);
}

/** Collects the values of a statement that is put together from optional pieces; each gives its placeholder. */
export function createBindings() {
  const params: SqlParam[] = [];
  const value = (param: SqlParam) => `?${params.push(param)}`;
  return {
    params,
    value,
    list: (values: readonly string[]) => `(SELECT value FROM json_each(${value(toList(values))}))`,
    // A bare placeholder here would have the engine compile the statement anew for every call.
    limit: (count: number) => `LIMIT ${value(count)} + 0`,
  };
}

export type Bindings = ReturnType<typeof createBindings>;

/** What a blank query asks for where a filter lists all that it covers. */
export const EVERYTHING: ParsedSearchQuery = { fts: null, words: [], marks: [], tags: [] };

/** A condition: the conversation `c` takes part in a search with these options. */
export function inScope({ conversationId, includeArchived }: SearchOptions, bind: Bindings): string {
  if (conversationId != null) return `c.deleted_at_ms IS NULL AND c.id = ${bind.value(conversationId)}`;
  return includeArchived ? "c.deleted_at_ms IS NULL" : "c.deleted_at_ms IS NULL AND c.archived_at_ms IS NULL";
}

/** Conditions: the document `d` carries the query's signs and tags. */
export function* carriesMarks({ marks, tags }: ParsedSearchQuery, bind: Bindings): Generator<string> {
  // No document carries that many (one tag may stand for two terms), and the engine limits a condition's size.
  if (marks.length + tags.length > MAX_MARKS_PER_DOCUMENT + 1) return yield "FALSE";
  const carries = (test: string) => `d.id IN (SELECT document_id FROM search_marks WHERE mark ${test})`;
  for (const mark of marks) yield carries(`= ${bind.value(mark)}`);
  for (const { mark, prefix } of tags) {
    const tag = bind.value(mark);
    yield carries(prefix ? `>= ${tag} AND mark < ${bind.value(mark + MARK_PREFIX_END)}` : `= ${tag}`);
  }
}

/** A column: the combined message in which the message `m` is hidden. */
export const COLLAPSED_INTO = `(SELECT hiding.destination_message_id FROM message_merges hiding
  WHERE hiding.id = ${activeMergeIdOf("m.id")} AND hiding.mode = 'collapse') AS collapsed_into`;
