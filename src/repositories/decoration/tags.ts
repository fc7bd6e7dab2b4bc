/*
 * Keeps the app's list of tags and the links between tags and conversations. Changes run in a
 * transaction that counts or reads the present rows before it writes, so limits and events rest on
 * the same state as the write. A changed list emits `tags.changed`, and a conversation whose links
 * change gets `conversation.updated`. The link's rowid carries the order of a conversation's tags.
 */
import type { SqlDriver } from "@/database";
import { isLabelColor, TAGS_IN_APP, TAGS_PER_CONVERSATION, tagName } from "@/domain";
import { type RepositoryContext, withTransaction } from "../context";
import type { Tag } from "./records";

const TAG_LIST_CHANGE = { type: "tags.changed", conversationId: null } as const;
const LINKED_TAGS = "conversation_tags ct JOIN tags t ON t.id = ct.tag_id";

/**
 * The rowid settles the order of tags created in the same millisecond.
 */
const readTags = (driver: SqlDriver) =>
  driver.getAllAsync<Tag>("SELECT id, name, color FROM tags ORDER BY created_at_ms, rowid");

// The order in which the links were inserted is the order of a conversation's tags.
const readTagsOf = (driver: SqlDriver, conversationId: string) =>
  driver.getAllAsync<Tag>(
    `SELECT t.id, t.name, t.color FROM ${LINKED_TAGS} WHERE ct.conversation_id = ? ORDER BY ct.rowid`,
    [conversationId],
  );

async function readCarriers(driver: SqlDriver, tagId: string): Promise<string[]> {
  const rows = await driver.getAllAsync<{ conversation_id: string }>(
    "SELECT conversation_id FROM conversation_tags WHERE tag_id = ?",
    [tagId],
  );
  return rows.map((row) => row.conversation_id);
}

/** The tags of the app and who carries them; conversations in the trash keep theirs and are listed too. */
export function createTagFeatures(ctx: RepositoryContext) {
  const { driver } = ctx;
  return {
    listTags: () => readTags(driver),

    async createTag(typedName: string, color: string): Promise<Tag | "invalid" | "full"> {
      // From here on the name that `tagName` returns is used, not the typed one; null means that
      // it is unusable.
      const name = tagName(typedName);
      if (name === null || !isLabelColor(color)) return "invalid";
      return withTransaction(ctx, async ({ driver, ids, clock, emit }) => {
        // Counted inside the transaction, next to the insert that depends on it.
        if ((await readTags(driver)).length >= TAGS_IN_APP) return "full";
        const id = ids.create();
        await driver.runAsync("INSERT INTO tags (id, name, color, created_at_ms) VALUES (?, ?, ?, ?)", [
          id,
          name,
          color,
          clock.now(),
        ]);
        emit(TAG_LIST_CHANGE);
        return { id, name, color };
      });
    },

    deleteTag: (tagId: string): Promise<void> =>
      withTransaction(ctx, async ({ driver, emit }) => {
        // The carriers must be read before their links are deleted; afterwards the query would
        // find none and no conversation would be told.
        const carriers = await readCarriers(driver, tagId);
        await driver.runAsync("DELETE FROM conversation_tags WHERE tag_id = ?", [tagId]);
        await driver.runAsync("DELETE FROM tags WHERE id = ?", [tagId]);
        emit(TAG_LIST_CHANGE);
        for (const conversationId of carriers) emit({ type: "conversation.updated", conversationId });
      }),

    tagsOf: (conversationId: string) => readTagsOf(driver, conversationId),

    toggleTag: (conversationId: string, tagId: string): Promise<"ok" | "limit"> =>
      withTransaction(ctx, async ({ driver, emit }) => {
        const link = [conversationId, tagId];
        // Deleting first shows whether the link existed: one changed row means that the tag was on
        // and is now off. A removal therefore never meets the limit.
        const removed = await driver.runAsync(
          "DELETE FROM conversation_tags WHERE conversation_id = ? AND tag_id = ?",
          link,
        );
        if (removed.changes === 0) {
          // Nothing has changed at this point, so returning "limit" leaves no trace and emits no
          // event. With a limit of three, a fourth tag stops here.
          if ((await readTagsOf(driver, conversationId)).length >= TAGS_PER_CONVERSATION) return "limit";
          // A tag that is taken off and added again gets a new row and moves to the end.
          await driver.runAsync(
            "INSERT INTO conversation_tags (conversation_id, tag_id) VALUES (?, ?)",
            link,
          );
        }
        emit({ type: "conversation.updated", conversationId });
        return "ok";
      }),

    conversationIds: (tagId: string) => readCarriers(driver, tagId),

    async tagsByConversation(): Promise<Map<string, Tag[]>> {
      const rows = await driver.getAllAsync<Tag & { conversationId: string }>(
        `SELECT ct.conversation_id AS conversationId, t.id, t.name, t.color FROM ${LINKED_TAGS} ORDER BY ct.rowid`,
      );
      // A conversation without tags has no entry, so a caller must expect undefined.
      const byConversation = new Map<string, Tag[]>();
      for (const { conversationId, ...tag } of rows) {
        // Rows of different conversations may alternate, but appending in rowid order keeps each
        // list in its own order.
        byConversation.set(conversationId, [...(byConversation.get(conversationId) ?? []), tag]);
      }
      return byConversation;
    },
  };
}
