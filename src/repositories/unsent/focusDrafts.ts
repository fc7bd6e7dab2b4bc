import { indexFocusDrafts, type SqlDriver } from "@/database";
import { type RepositoryContext, withTransaction } from "../context";
import { activeMergeIdOf } from "../records/messageSelect";
import { toUnsent, type UnsentRow } from "../records/rows";
import type { FocusDraft, FocusDraftKind } from "../records/types";
import type { FocusDraftEntry, FocusDraftInput } from "./types";

const LISTED_DRAFTS = 50;

const COLUMNS =
  "conversation_id, origin_message_id, focus_kind, text, marks_json, created_at_ms, updated_at_ms";
const BY_KEY = "conversation_id = ? AND origin_message_id = ? AND focus_kind = ?";
const READ_SQL = `SELECT ${COLUMNS} FROM focus_drafts WHERE ${BY_KEY}`;

/**
 * A condition: no screen leads to the draft `f` any more, because its message `m` was deleted, moved or hidden by a
 * combination. A draft that is newer than the combination is no orphan: the hidden message was answered from the
 * replies of the message that it replies to, and can be again.
 */
export const IS_ORPHAN = `(m.deleted_at_ms IS NOT NULL OR m.conversation_id <> f.conversation_id
  OR EXISTS (SELECT 1 FROM message_merges hiding
    WHERE hiding.id = ${activeMergeIdOf("m.id")} AND hiding.mode = 'collapse'
      AND hiding.created_at_ms >= f.updated_at_ms))`;

const ORPHANS_SQL = `SELECT ${COLUMNS.replace(/\w+/g, "f.$&")}
  FROM focus_drafts f JOIN messages m ON m.id = f.origin_message_id
  WHERE f.conversation_id = ? AND ${IS_ORPHAN}
  ORDER BY f.updated_at_ms, f.origin_message_id, f.focus_kind`;

interface FocusDraftRow extends UnsentRow {
  focus_kind: FocusDraftKind;
  origin_message_id: string;
}

function toFocusDraft(row: FocusDraftRow): FocusDraft {
  return { ...toUnsent(row), kind: row.focus_kind, originMessageId: row.origin_message_id };
}

/** Deletes one focus draft inside the caller's transaction. */
export async function removeFocusDraft(
  driver: SqlDriver,
  conversationId: string,
  originMessageId: string,
  kind: FocusDraftKind,
): Promise<void> {
  const key = [conversationId, originMessageId, kind];
  const { changes } = await driver.runAsync(`DELETE FROM focus_drafts WHERE ${BY_KEY}`, key);
  if (changes > 0) await indexFocusDrafts(driver, [originMessageId]);
}

export type FocusDraftRepository = ReturnType<typeof createFocusDraftRepository>;

/** What was typed in a reply or continue focus: one draft of each kind for a message. */
export function createFocusDraftRepository(ctx: RepositoryContext) {
  return {
    async getFocusDraft(
      conversationId: string,
      originMessageId: string,
      kind: FocusDraftKind = "reply",
    ): Promise<FocusDraft | null> {
      const row = await ctx.driver.getFirstAsync<FocusDraftRow>(READ_SQL, [
        conversationId,
        originMessageId,
        kind,
      ]);
      return row && toFocusDraft(row);
    },

    async upsertFocusDraft(input: FocusDraftInput): Promise<FocusDraft> {
      const { conversationId, originMessageId, text, kind = "reply", marksJson = null } = input;
      const key = [conversationId, originMessageId, kind];
      const now = ctx.clock.now();
      return withTransaction(ctx, async (ctx) => {
        await ctx.driver.runAsync(
          `INSERT INTO focus_drafts (${COLUMNS}) VALUES (?1, ?2, ?3, ?4, ?5, ?6, ?6)
           ON CONFLICT (conversation_id, focus_kind, origin_message_id) DO UPDATE
           SET text = ?4, marks_json = ?5, updated_at_ms = ?6`,
          [...key, text, marksJson, now],
        );
        await indexFocusDrafts(ctx.driver, [originMessageId]);
        ctx.emit({ type: "draft.updated", conversationId });
        return toFocusDraft((await ctx.driver.getFirstAsync(READ_SQL, key)) as FocusDraftRow);
      });
    },

    deleteFocusDraft(
      conversationId: string,
      originMessageId: string,
      kind: FocusDraftKind = "reply",
    ): Promise<void> {
      return withTransaction(ctx, async (ctx) => {
        await removeFocusDraft(ctx.driver, conversationId, originMessageId, kind);
        ctx.emit({ type: "draft.updated", conversationId });
      });
    },

    /** Those whose message was deleted, combined or moved away, so that nobody can open them. The oldest first. */
    async listOrphans(conversationId: string): Promise<FocusDraft[]> {
      return (await ctx.driver.getAllAsync<FocusDraftRow>(ORPHANS_SQL, [conversationId])).map(toFocusDraft);
    },

    /** The most recently written first. */
    listFocusDrafts(conversationId: string): Promise<FocusDraftEntry[]> {
      return ctx.driver.getAllAsync<FocusDraftEntry>(
        `SELECT focus_kind AS kind, origin_message_id AS originMessageId, updated_at_ms AS updatedAt
         FROM focus_drafts WHERE conversation_id = ?
         ORDER BY updated_at_ms DESC, origin_message_id DESC, focus_kind DESC LIMIT ${LISTED_DRAFTS}`,
        [conversationId],
      );
    },
  };
}
