import type { RepositoryContext } from "../context";
import { LIST, toList } from "../sqlList";
import type { Asset } from "./records";
import { type AssetRow, toAsset } from "./rows";

/** The ids of the backgrounds and avatars of these conversations. */
export const shownByConversations = (condition: string) => `(
  SELECT background_asset_id FROM conversations WHERE background_asset_id IS NOT NULL AND ${condition}
  UNION ALL
  SELECT avatar_asset_id FROM conversations WHERE avatar_asset_id IS NOT NULL AND ${condition})`;

/** Those of conversations in the trash included. */
export const SHOWN_BY_A_CONVERSATION = shownByConversations("TRUE");

/** Stamps the assets as collected, keeping an earlier stamp, and answers their records. */
export async function markCollected(ctx: RepositoryContext, rows: readonly AssetRow[]): Promise<Asset[]> {
  await ctx.driver.runAsync(
    `UPDATE assets SET collected_at_ms = coalesce(collected_at_ms, ?2) WHERE id IN ${LIST}`,
    [toList(rows.map((row) => row.id)), ctx.clock.now()],
  );
  return rows.map(toAsset);
}
