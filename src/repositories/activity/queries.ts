/*
 * Builds the SQL that counts written messages by day and by conversation, over live messages in
 * live conversations. A shared fragment supplies the join and first conditions, small builders add
 * time bounds and filters, and the finished strings are constants whose placeholders the
 * repository fills.
 */
import { isCollapsedSource } from "../records/messageSelect";

/** Ends in a condition, so that each query adds its own. Archived conversations count. */
const LIVE_MESSAGES = `messages m CROSS JOIN conversations c ON c.id = m.conversation_id
  WHERE m.deleted_at_ms IS NULL AND c.deleted_at_ms IS NULL`;

/**
 * Half-open: a message at the instant where two contiguous days meet counts in the later one
 * alone. A null edit time fails the comparison, so unedited messages drop out.
 */
const within = (column: string, start: string, end: string) => `${column} >= ${start} AND ${column} < ${end}`;

/**
 * The key is the pair's index in the list, so the rows come back in input order.
 */
function dayCounts(createdFilter = "", editedFilter = ""): string {
  const onDay = (column: string) => within(column, "day.value ->> 0", "day.value ->> 1");
  return `SELECT
      (SELECT count(*) FROM ${LIVE_MESSAGES} AND ${onDay("m.created_at_ms")} ${createdFilter}) AS created,
      (SELECT count(*) FROM ${LIVE_MESSAGES} AND ${onDay("m.edited_at_ms")} ${editedFilter}) AS edited
    FROM json_each(?1) day ORDER BY day.key`;
}

/** ?1 is a JSON list of [start, end] pairs. */
export const DAY_COUNTS = dayCounts();
// The plus keeps the planner on the index of edit times, or each day would walk the whole conversation.
export const DAY_COUNTS_OF_CONVERSATION = dayCounts(
  "AND m.conversation_id = ?2",
  "AND +m.conversation_id = ?2",
);

const CREATED_ON_DAY = `${LIVE_MESSAGES} AND ${within("m.created_at_ms", "?1", "?2")}`;
const EDITED_ON_DAY = `${LIVE_MESSAGES} AND ${within("m.edited_at_ms", "?1", "?2")}`;

/**
 * A link counts on the day its source message was created, and a merge on that of its destination.
 */
export const DAY_LINK_COUNTS = `
  WITH created AS (SELECT m.id FROM ${CREATED_ON_DAY})
  SELECT
    (SELECT count(*) FROM message_relations
     WHERE source_message_id IN created AND relation_type = 'reply') AS replies,
    (SELECT count(*) FROM message_relations
     WHERE source_message_id IN created AND relation_type = 'continuation') AS continues,
    (SELECT count(*) FROM message_merges WHERE destination_message_id IN created) AS merges`;

/**
 * A message created and edited on the same day gives two rows and adds 2 to the activity. The
 * window gives all rows of a conversation the same earliest id, so reading it outside an aggregate
 * is unambiguous.
 */
export const DAY_CONVERSATIONS = `
  WITH activity AS (
    SELECT c.id AS conversation_id, c.title, m.id, m.created_at_ms AS at, 1 AS is_new FROM ${CREATED_ON_DAY}
    UNION ALL
    SELECT c.id, c.title, m.id, m.edited_at_ms, 0 FROM ${EDITED_ON_DAY}
  )
  SELECT conversation_id AS conversationId, title, sum(is_new) AS created, sum(1 - is_new) AS edited,
    earliest_id AS messageId
  FROM (SELECT *, first_value(id) OVER (PARTITION BY conversation_id ORDER BY at, id) AS earliest_id FROM activity)
  GROUP BY conversation_id ORDER BY count(*) DESC, conversation_id`;

const firstActivity = (filter = "") =>
  `SELECT m.created_at_ms AS at FROM ${LIVE_MESSAGES} ${filter} ORDER BY m.created_at_ms LIMIT 1`;

export const FIRST_ACTIVITY = firstActivity();
export const FIRST_ACTIVITY_OF_CONVERSATION = firstActivity("AND m.conversation_id = ?");

/**
 * Without grouping there is one row even for no messages: counts of 0 and null times.
 * count(m.edited_at_ms) skips the unedited.
 */
export const CONVERSATION_TOTALS = `
  SELECT count(*) AS messageCount, count(m.edited_at_ms) AS editedCount,
    min(m.created_at_ms) AS firstAt, max(m.created_at_ms) AS lastAt
  FROM ${LIVE_MESSAGES} AND m.conversation_id = ?`;

export const MESSAGES_WITH_ADDRESSES = `
  SELECT m.id AS messageId, m.text, m.created_at_ms AS createdAt
  FROM ${LIVE_MESSAGES} AND m.conversation_id = ?
    AND (m.text LIKE '%http://%' OR m.text LIKE '%https://%') AND NOT ${isCollapsedSource("m.id")}
  ORDER BY m.created_at_ms DESC, m.id DESC`;
