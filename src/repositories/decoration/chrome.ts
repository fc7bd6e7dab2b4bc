/*
 * Reads and changes what surrounds a conversation's timeline: its title, background, avatar, tags
 * and its archived and pinned state. One select gathers it all into a single row, which
 * `chatChrome` maps for the caller. The setters run in a transaction, check an asset or colour
 * before writing it, and emit `conversation.updated` when a row has changed. The avatar setters
 * share `writeAvatar`, whose result tells them whether anything was written.
 */
import { isConversationAvatarColor } from "@/domain";
import { assertLiveAsset, readLiveAsset } from "../assets/rows";
import { type RepositoryContext, withTransaction } from "../context";
import { readAvatar } from "./avatar";
import type { ChatChrome, ConversationAvatar, Tag } from "./records";

/**
 * The avatar's key is read only while its asset is uncollected, so a collected photo arrives with
 * an id but no key and `readAvatar` passes over it. Ordering by the link's rowid keeps the tags in
 * the order of adding. Without tags the aggregate still gives an empty JSON array, not null.
 */
const CHROME_SELECT = `
  SELECT c.title, c.archived_at_ms, c.pinned_at_ms, c.avatar_asset_id, c.avatar_color,
    (SELECT storage_key FROM assets WHERE id = c.background_asset_id) AS background_key,
    (SELECT storage_key FROM assets WHERE id = c.avatar_asset_id AND collected_at_ms IS NULL) AS avatar_key,
    (SELECT json_group_array(json_object('id', t.id, 'name', t.name, 'color', t.color) ORDER BY ct.rowid)
     FROM conversation_tags ct JOIN tags t ON t.id = ct.tag_id
     WHERE ct.conversation_id = c.id) AS tags_json
  FROM conversations c WHERE c.id = ? AND c.deleted_at_ms IS NULL`;

interface ChromeRow {
  title: string | null;
  archived_at_ms: number | null;
  pinned_at_ms: number | null;
  avatar_asset_id: string | null;
  avatar_color: string | null;
  background_key: string | null;
  avatar_key: string | null;
  tags_json: string;
}

/**
 * The objects already have the fields of `Tag`, because the select names them so. Text that can't
 * be parsed costs the tags alone, not the whole header.
 */
function parseTags(json: string): Tag[] {
  try {
    return JSON.parse(json);
  } catch {
    return [];
  }
}

/** Writes both columns, because a conversation has a photo or a colour, never both. */
async function writeAvatar(
  ctx: RepositoryContext,
  conversationId: string,
  assetId: string | null,
  color: string | null,
): Promise<"ok" | "invalid"> {
  // The `coalesce` matters when both new values are null: the row then matches only if it still
  // has a photo or colour to clear. Clearing an empty avatar therefore changes no row and
  // announces nothing.
  const { changes } = await ctx.driver.runAsync(
    `UPDATE conversations SET avatar_asset_id = ?1, avatar_color = ?2, updated_at_ms = ?3
     WHERE id = ?4 AND deleted_at_ms IS NULL AND coalesce(?1, ?2, avatar_asset_id, avatar_color) IS NOT NULL`,
    [assetId, color, ctx.clock.now(), conversationId],
  );
  // Zero changes means a missing or trashed conversation, or nothing to clear.
  if (changes === 0) return "invalid";
  ctx.emit({ type: "conversation.updated", conversationId });
  return "ok";
}

/** Background and avatar. A conversation in the trash reads as missing and is never changed. */
export function createChromeFeatures(ctx: RepositoryContext) {
  const { driver } = ctx;

  async function chatChrome(conversationId: string): Promise<ChatChrome | null> {
    const row = await driver.getFirstAsync<ChromeRow>(CHROME_SELECT, [conversationId]);
    if (!row) return null;
    return {
      backgroundStorageKey: row.background_key,
      avatar: readAvatar(row.avatar_asset_id, row.avatar_key, row.avatar_color),
      tags: parseTags(row.tags_json),
      title: row.title,
      archived: row.archived_at_ms !== null,
      pinned: row.pinned_at_ms !== null,
    };
  }

  return {
    chatChrome,

    async background(conversationId: string): Promise<string | null> {
      const row = await driver.getFirstAsync<{ background_asset_id: string | null }>(
        "SELECT background_asset_id FROM conversations WHERE id = ? AND deleted_at_ms IS NULL",
        [conversationId],
      );
      return row?.background_asset_id ?? null;
    },

    setBackground: (conversationId: string, assetId: string | null): Promise<void> =>
      withTransaction(ctx, async ({ driver, clock, emit }) => {
        // This throws for an asset that isn't live, before anything is written. Null skips the
        // check and removes the background.
        if (assetId !== null) await assertLiveAsset(driver, assetId);
        const { changes } = await driver.runAsync(
          `UPDATE conversations SET background_asset_id = ?, updated_at_ms = ?
           WHERE id = ? AND deleted_at_ms IS NULL`,
          [assetId, clock.now(), conversationId],
        );
        // An unknown or trashed conversation matches no row, so the call resolves without an
        // event.
        if (changes > 0) emit({ type: "conversation.updated", conversationId });
      }),

    avatar: async (conversationId: string): Promise<ConversationAvatar | null> =>
      (await chatChrome(conversationId))?.avatar ?? null,

    setAvatarImage: (conversationId: string, assetId: string): Promise<"ok" | "invalid"> =>
      withTransaction(ctx, async (ctx) => {
        // The inner `ctx` hides the outer one, so the check and the write use the same
        // transaction. Only the kind "image" passes; a live "gif" is refused.
        const asset = await readLiveAsset(ctx.driver, assetId);
        return asset?.kind === "image" ? writeAvatar(ctx, conversationId, assetId, null) : "invalid";
      }),

    async setAvatarColor(conversationId: string, color: string): Promise<"ok" | "invalid"> {
      if (!isConversationAvatarColor(color)) return "invalid";
      return withTransaction(ctx, (ctx) => writeAvatar(ctx, conversationId, null, color));
    },

    async clearAvatar(conversationId: string): Promise<void> {
      // The result is dropped, since having nothing to clear is no error here.
      await withTransaction(ctx, (ctx) => writeAvatar(ctx, conversationId, null, null));
    },

    /** The storage key of any asset row, collected or not. */
    assetFile: (assetId: string) =>
      driver.getFirstAsync<{ storageKey: string }>(
        "SELECT storage_key AS storageKey FROM assets WHERE id = ?",
        [assetId],
      ),
  };
}
