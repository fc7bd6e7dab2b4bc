import { type AssetRemoval, removeCollectedAssets } from "../assets/collection";
import type { PurgeInput, TrashPurgeResult } from "./records";

export interface TrashPurgeContext extends AssetRemoval {
  purgeConversations(input: PurgeInput): Promise<TrashPurgeResult>;
  purgeExpiredConversations(
    now: number | undefined,
    retentionDays: undefined,
    inUseElsewhere: readonly string[],
  ): Promise<TrashPurgeResult>;
  /** When absent, the database's clock decides what has expired. */
  now?(): number;
}

export interface TrashPurgeOutcome extends TrashPurgeResult {
  /** Released assets whose file or row couldn't be deleted; the orphan collection tries them again. */
  failedFiles: number;
}

/** The purge has committed, so nothing here fails it: what is left over is only counted. */
async function removeReleased(removal: AssetRemoval, purge: TrashPurgeResult): Promise<TrashPurgeOutcome> {
  const { failed } = await removeCollectedAssets(removal, purge.releasedAssets).catch(() => ({
    failed: purge.releasedAssets.length,
  }));
  return { ...purge, failedFiles: failed };
}

/** Erases chosen conversations from the trash, and then the files of the attachments that this releases. */
export async function purgeTrashedConversations(
  context: Omit<TrashPurgeContext, "purgeExpiredConversations">,
  conversationIds: readonly string[],
): Promise<TrashPurgeOutcome> {
  const inUseElsewhere = await context.inUseElsewhere();
  return removeReleased(context, await context.purgeConversations({ conversationIds, inUseElsewhere }));
}

/** The same for all conversations whose time in the trash has run out. */
export async function purgeExpiredTrash(
  context: Omit<TrashPurgeContext, "purgeConversations">,
): Promise<TrashPurgeOutcome> {
  const inUseElsewhere = await context.inUseElsewhere();
  const purge = await context.purgeExpiredConversations(context.now?.(), undefined, inUseElsewhere);
  return removeReleased(context, purge);
}
