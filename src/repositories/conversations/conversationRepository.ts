/*
 * Creates, reads, renames, pins, archives, trashes and touches conversations. Each change runs in
 * one transaction together with its search index update, its log entry if it has one, and its
 * event, so a failure undoes them together and announces nothing. Changes to a single column go
 * through `setColumn`, which rejects a conversation that is absent or in the trash.
 */
import { removeConversationSearchDocuments, type SqlDriver, upsertSearchDocument } from "@/database";
import { assertInstant, normalizeConversationTitle } from "@/domain";
import { type RepositoryContext, withTransaction } from "../context";
import { ConversationNotFoundError } from "../errors";
import { CONVERSATION_COLUMNS, type ConversationRow, toConversation } from "../records/rows";
import type { Conversation } from "../records/types";
import { LISTED_IN_HOME_ORDER } from "./conversationList";
import { recordConversationEvent } from "./eventLog";
import type { CreateConversationInput, ListConversationsOptions } from "./types";

async function readConversation(driver: SqlDriver, id: string): Promise<Conversation | null> {
  const row = await driver.getFirstAsync<ConversationRow>(
    `SELECT ${CONVERSATION_COLUMNS} FROM conversations WHERE id = ? AND deleted_at_ms IS NULL`,
    [id],
  );
  return row && toConversation(row);
}

/**
 * The column name is written into the SQL text, since a name can't be bound as a parameter; the
 * union type limits it to these four. The value, the time and the id are bound.
 */
async function setColumn(
  driver: SqlDriver,
  id: string,
  column: "title" | "pinned_at_ms" | "archived_at_ms" | "deleted_at_ms",
  value: string | number | null,
  now: number,
): Promise<void> {
  const { changes } = await driver.runAsync(
    `UPDATE conversations SET ${column} = ?, updated_at_ms = ? WHERE id = ? AND deleted_at_ms IS NULL`,
    [value, now, id],
  );
  // No row matched, so the conversation is absent or already in the trash. Throwing here makes the
  // caller's transaction roll back.
  if (changes === 0) throw new ConversationNotFoundError(id);
}

/**
 * The conversation's id doubles as the entity id, so a later title replaces the earlier one. A
 * null title must be passed on too, or the old text would remain findable.
 */
function indexTitle(driver: SqlDriver, conversationId: string, title: string | null, updatedAt: number) {
  return upsertSearchDocument(driver, {
    entityType: "conversation_title",
    entityId: conversationId,
    messageId: null,
    conversationId,
    text: title,
    updatedAt,
  });
}

export type ConversationRepository = ReturnType<typeof createConversationRepository>;

/** To every operation here, a conversation in the trash is one that doesn't exist. */
export function createConversationRepository(ctx: RepositoryContext) {
  function setState(id: string, column: "pinned_at_ms" | "archived_at_ms", on: boolean): Promise<void> {
    const now = ctx.clock.now();
    return withTransaction(ctx, async (ctx) => {
      // Switching on writes the current time even if one is set, which is what lets a second pin
      // move the conversation up. Switching off writes null.
      await setColumn(ctx.driver, id, column, on ? now : null, now);
      ctx.emit({ type: "conversation.updated", conversationId: id });
    });
  }

  return {
    async createConversation(input: CreateConversationInput = {}): Promise<Conversation> {
      const { id = ctx.ids.create(), createdAt = ctx.clock.now() } = input;
      // Checked before the transaction opens, so a bad time leaves no trace.
      assertInstant(createdAt);
      const title = normalizeConversationTitle(input.title);
      await withTransaction(ctx, async (ctx) => {
        // `?3` fills all three time columns, so a new conversation starts with its last activity
        // at its creation time.
        await ctx.driver.runAsync(
          `INSERT INTO conversations (id, title, created_at_ms, updated_at_ms, last_activity_at_ms)
           VALUES (?1, ?2, ?3, ?3, ?3)`,
          [id, title, createdAt],
        );
        await ctx.driver.runAsync(
          "INSERT INTO conversation_members (conversation_id, user_id, role, joined_at_ms) VALUES (?, ?, 'owner', ?)",
          [id, ctx.localUserId, createdAt],
        );
        await indexTitle(ctx.driver, id, title, createdAt);
        ctx.emit({ type: "conversation.created", conversationId: id });
      });
      // Put together from the values just written, without reading the row back. It has to agree
      // with what `toConversation` makes of that row, so a new column with a default needs its
      // counterpart here.
      return {
        id,
        title,
        pinnedAt: null,
        archivedAt: null,
        createdAt,
        updatedAt: createdAt,
        lastActivityAt: createdAt,
        deletedAt: null,
      };
    },

    getConversation: (id: string) => readConversation(ctx.driver, id),

    async listConversations({ includeArchived }: ListConversationsOptions = {}): Promise<Conversation[]> {
      const rows = await ctx.driver.getAllAsync<ConversationRow>(
        `SELECT ${CONVERSATION_COLUMNS} FROM conversations c ${LISTED_IN_HOME_ORDER}`,
        [includeArchived ? 1 : 0],
      );
      return rows.map(toConversation);
    },

    async renameConversation(id: string, newTitle: string | null): Promise<void> {
      const title = normalizeConversationTitle(newTitle);
      const now = ctx.clock.now();
      await withTransaction(ctx, async (ctx) => {
        // Must come before the update, which overwrites the title needed for the comparison. For
        // an absent conversation this gives null, and `setColumn` then throws before anything is
        // logged.
        const before = await readConversation(ctx.driver, id);
        await setColumn(ctx.driver, id, "title", title, now);
        // Titles are compared after normalizing, so renaming "Notes" to " Notes" logs nothing,
        // though the update time and the event still go out.
        if (before?.title !== title) {
          await recordConversationEvent(ctx, {
            conversationId: id,
            kind: "conversation_renamed",
            at: now,
            title,
          });
        }
        await indexTitle(ctx.driver, id, title, now);
        ctx.emit({ type: "conversation.updated", conversationId: id });
      });
    },

    /** Pinning again moves a conversation to the top of the pinned ones. */
    pinConversation: (id: string) => setState(id, "pinned_at_ms", true),
    unpinConversation: (id: string) => setState(id, "pinned_at_ms", false),
    archiveConversation: (id: string) => setState(id, "archived_at_ms", true),
    unarchiveConversation: (id: string) => setState(id, "archived_at_ms", false),

    /** Moves it to the trash and out of search; its messages, draft, pin and archive time stay. */
    softDeleteConversation(id: string): Promise<void> {
      const now = ctx.clock.now();
      return withTransaction(ctx, async (ctx) => {
        // Comes first because it throws for a conversation already in the trash, before the search
        // documents are touched.
        await setColumn(ctx.driver, id, "deleted_at_ms", now, now);
        await removeConversationSearchDocuments(ctx.driver, id);
        ctx.emit({ type: "conversation.deleted", conversationId: id });
      });
    },

    /** Raises the last activity to `at`, and never lowers it. */
    async touchConversation(id: string, at: number): Promise<void> {
      assertInstant(at);
      const now = ctx.clock.now();
      return withTransaction(ctx, async (ctx) => {
        // With the last activity at 5, a touch at 4 leaves 5 but still renews `updated_at_ms`.
        const { changes } = await ctx.driver.runAsync(
          `UPDATE conversations SET last_activity_at_ms = max(last_activity_at_ms, ?), updated_at_ms = ?
           WHERE id = ? AND deleted_at_ms IS NULL`,
          [at, now, id],
        );
        // Unlike the other changes, touching an absent or trashed conversation does nothing and
        // raises no error.
        if (changes > 0) ctx.emit({ type: "conversation.updated", conversationId: id });
      });
    },
  };
}
