/*
 * Builds the rows of the home list, each with a short preview of its conversation. `LIST_SQL`
 * fetches the draft, the last message, its media and the avatar in one query, and
 * `toConversationRowVM` shapes each result. The SQL fragments and the row type are exported
 * separately, so that another select over `conversations c` can reuse them with the same mapping.
 */
import type { RepositoryContext } from "../context";
import { readAvatar } from "../decoration/avatar";
import { mediaPreviewSql, parseMediaPreview } from "../records/mediaPreview";
import type { ConversationRowVM, ListConversationsOptions } from "./types";

/**
 * The cut happens in SQL, before `toOneLine` collapses the whitespace, so a preview can end up
 * shorter than this.
 */
const PREVIEW_CHARS = 240;

/** WHERE and ORDER BY of both lists over `conversations c`. It binds 1 to include the archived ones. */
export const LISTED_IN_HOME_ORDER = `WHERE c.deleted_at_ms IS NULL AND (? OR c.archived_at_ms IS NULL)
  ORDER BY c.pinned_at_ms DESC NULLS LAST, c.last_activity_at_ms DESC, c.id DESC`;

// A send takes the last activity back from messages of a time when the clock was ahead, and then they don't count.
const newestSql = (condition = "") => `(SELECT newest.rowid FROM messages newest
    WHERE newest.conversation_id = c.id AND newest.deleted_at_ms IS NULL ${condition}
    ORDER BY newest.created_at_ms DESC, newest.id DESC LIMIT 1)`;

/** What `toConversationRowVM` needs, from `conversations c` with `CONVERSATION_PREVIEW_JOINS`. */
export const CONVERSATION_PREVIEW_COLUMNS = `c.id, c.title, c.pinned_at_ms, c.archived_at_ms, c.last_activity_at_ms,
  substr(draft.text, 1, ${PREVIEW_CHARS}) AS draft_text, draft.updated_at_ms AS draft_at_ms,
  substr(latest.text, 1, ${PREVIEW_CHARS}) AS last_message_text, latest.created_at_ms AS last_message_at_ms,
  ${mediaPreviewSql("latest.id")} AS last_media_json`;

/**
 * Prefers the newest message no later than the last activity, and falls back to the newest of all.
 * With the last activity at 100 and messages at 90 and 500, the one at 90 is shown; were 500 the
 * only one, it would be. Without a live message the `latest` columns are null.
 */
export const CONVERSATION_PREVIEW_JOINS = `LEFT JOIN drafts draft ON draft.conversation_id = c.id
  LEFT JOIN messages latest ON latest.rowid = coalesce(
    ${newestSql("AND newest.created_at_ms <= c.last_activity_at_ms")}, ${newestSql()})`;

/**
 * The avatar join skips a collected asset, so `avatar_asset_id` may be set while
 * `avatar_storage_key` is null.
 */
export const LIST_SQL = `SELECT ${CONVERSATION_PREVIEW_COLUMNS},
    c.duplicated_at_ms, c.avatar_asset_id, c.avatar_color, avatar.storage_key AS avatar_storage_key
  FROM conversations c ${CONVERSATION_PREVIEW_JOINS}
  LEFT JOIN assets avatar ON avatar.id = c.avatar_asset_id AND avatar.collected_at_ms IS NULL
  ${LISTED_IN_HOME_ORDER}`;

export interface ConversationPreviewRow {
  id: string;
  title: string | null;
  pinned_at_ms: number | null;
  archived_at_ms: number | null;
  last_activity_at_ms: number;
  draft_text: string | null;
  draft_at_ms: number | null;
  last_message_text: string | null;
  last_message_at_ms: number | null;
  last_media_json: string | null;
  /**
   * The fields from here on are optional because `CONVERSATION_PREVIEW_COLUMNS` lacks them; only
   * `LIST_SQL` adds them. The mapping therefore treats undefined like null.
   */
  duplicated_at_ms?: number | null;
  avatar_asset_id?: string | null;
  avatar_color?: string | null;
  avatar_storage_key?: string | null;
}

/**
 * Text of nothing but whitespace becomes null, which lets `previewOf` pass over a blank draft.
 */
function toOneLine(text: string | null): string | null {
  return text?.replace(/\s+/g, " ").trim() || null;
}

function previewOf(
  row: ConversationPreviewRow,
): Pick<ConversationRowVM, "preview" | "previewKind" | "timestamp" | "previewMedia"> {
  const draft = toOneLine(row.draft_text);
  if (draft && row.draft_at_ms !== null)
    return { preview: draft, previewKind: "draft", timestamp: row.draft_at_ms };
  const preview = toOneLine(row.last_message_text);
  const media = parseMediaPreview(row.last_media_json);
  // A message with media but no text still counts, with a null `preview` beside its
  // `previewMedia`.
  if ((preview || media) && row.last_message_at_ms !== null) {
    return {
      preview,
      previewKind: "message",
      timestamp: row.last_message_at_ms,
      ...(media && { previewMedia: { kind: media.kind, count: media.count, name: media.name } }),
    };
  }
  // With neither draft nor message to date the row, the last activity stands in.
  return { preview: null, previewKind: "empty", timestamp: row.last_activity_at_ms };
}

/** A row shows the draft if there is one, else the last message. */
export function toConversationRowVM(row: ConversationPreviewRow): ConversationRowVM {
  const avatar = readAvatar(
    row.avatar_asset_id ?? null,
    row.avatar_storage_key ?? null,
    row.avatar_color ?? null,
  );
  return {
    id: row.id,
    title: row.title,
    avatarUri: null,
    ...(avatar && { avatar }),
    pinned: row.pinned_at_ms !== null,
    archived: row.archived_at_ms !== null,
    ...(row.duplicated_at_ms != null && { duplicated: true as const }),
    ...previewOf(row),
  };
}

export type ConversationListRepository = ReturnType<typeof createConversationListRepository>;

export function createConversationListRepository({ driver }: RepositoryContext) {
  return {
    /** The pinned first, the most recently pinned on top; then by last activity. */
    async listConversations({
      includeArchived,
    }: ListConversationsOptions = {}): Promise<ConversationRowVM[]> {
      const rows = await driver.getAllAsync<ConversationPreviewRow>(LIST_SQL, [includeArchived ? 1 : 0]);
      return rows.map(toConversationRowVM);
    },
  };
}
