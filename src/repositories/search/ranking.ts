import { type ParsedSearchQuery, toUnspacedQuery } from "@/database";
import type { SearchOptions } from "./records";
import type { Bindings } from "./statement";

/** Keeping this many of the best costs little more than ranking alone; sorting all costs half as much again. */
const SHORTLIST_LENGTH = 400;

/** Which of a query's hits are joined to their rows: only the best ones, or all as far as needed. */
export type Reach = "shortlist" | "all";

/** More than any two scores differ. */
const BEFORE_ALL_OTHERS = 1e6;

const leavesOutMessages = ({ entityTypes }: SearchOptions) => entityTypes?.includes("message_text") === false;

/** Whether a filter leaves so few of the hits that the best of them are unlikely to pass. */
export function isNarrow({ marks, tags }: ParsedSearchQuery, options: SearchOptions): boolean {
  const { marked, conversationId } = options;
  return marks.length + tags.length > 0 || !!marked || conversationId != null || leavesOutMessages(options);
}

/**
 * A subquery: the `rowid` and `score` of the documents that hold the query's words, best first. A statement that
 * orders by the score and has a limit joins no more rows than it needs. Documents `d` that fail a `narrowing`
 * condition aren't ranked. A shortlist holds the best hits, and either all or none of those with the same score.
 */
export function rankedHits(
  { fts, words }: ParsedSearchQuery,
  options: SearchOptions,
  narrowing: readonly string[],
  reach: Reach,
  bind: Bindings,
): string {
  const { entityTypes = [], conversationId, cursor } = options;
  const ofDocument = [...narrowing];
  if (conversationId != null) ofDocument.push(`d.conversation_id = ${bind.value(conversationId)}`);

  function hitsOf(table: string, query: string, score = `bm25(${table})`): string {
    const conditions = [`${table} MATCH ${query}`, ...ofDocument];
    // Titles and drafts are few, and their ids stand together in the key.
    if (leavesOutMessages(options)) {
      conditions.push(`+${table}.rowid IN (SELECT few.rowid FROM ${bind.list(entityTypes)} AS type
        CROSS JOIN search_documents few ON few.id > type.value || ':' AND few.id < type.value || ';')`);
    }
    if (cursor) conditions.push(`score >= ${bind.value(cursor.rank)}`);
    // The function and not the `rank` column, on which "=" would name a ranking function.
    return `SELECT ${table}.rowid AS rowid, ${score} AS score FROM ${table}
      ${ofDocument.length > 0 ? `CROSS JOIN search_documents d ON d.rowid = ${table}.rowid` : ""}
      WHERE ${conditions.join(" AND ")}`;
  }

  // Without a limit the engine may merge a subquery into the outer one, and join every hit before it sorts.
  const best = (hits: string) => `${hits} ORDER BY score LIMIT ${reach === "all" ? -1 : SHORTLIST_LENGTH}`;
  const unspaced = toUnspacedQuery(words);
  const { atBeginnings } = unspaced;
  // Short words stand within many others. As a part of the query itself, this would take twice the time.
  const score =
    atBeginnings === null
      ? undefined
      : `bm25(search_letters) - ${BEFORE_ALL_OTHERS} * (search_letters.rowid IN
          (SELECT rowid FROM search_letters WHERE search_letters MATCH ${bind.value(atBeginnings)}))`;
  let hits = hitsOf("search_letters", bind.value(unspaced.query), score);
  if (!unspaced.required) {
    const query = bind.value(fts);
    // The second table adds the texts in which a word stands right beside unspaced characters.
    const beside = `${hits} AND +search_letters.rowid NOT IN (SELECT rowid FROM search_fts WHERE search_fts MATCH ${query})`;
    const spaced = hitsOf("search_fts", query);
    hits = `${reach === "all" ? spaced : `SELECT * FROM (${best(spaced)})`} UNION ALL ${beside}`;
  }
  if (reach === "all") return `(${best(hits)})`;
  return `(WITH best AS MATERIALIZED (${best(hits)})
    SELECT * FROM best
    WHERE score < (SELECT max(score) FROM best) OR (SELECT count(*) FROM best) < ${SHORTLIST_LENGTH}
    ORDER BY score LIMIT -1)`;
}
