import { seemsOutOfRoom } from "@/platform/storage/fullDisk";
import { hasRoom } from "@/platform/storage/roomLeft";
import { type AssetRemoval, inRemovalLine, removeCollectedAssets } from "../assets/collection";
import type { ConversationIdsInput } from "../selection/records";
import type { PurgeInput, TrashPurgeResult, TrashRestoreResult } from "./records";
import type { TrashRepository } from "./repository";

export interface TrashPurgeContext extends AssetRemoval {
  trash: Pick<TrashRepository, "listExpiredIds" | "listOwnAssets">;
  purgeConversations(input: PurgeInput): Promise<TrashPurgeResult>;
  purgeExpiredConversations(
    now: number | undefined,
    retentionDays: undefined,
    inUseElsewhere: readonly string[],
  ): Promise<TrashPurgeResult>;
}

export interface TrashPurgeOutcome extends TrashPurgeResult {
  /** The files go after the answer. Counts those whose file or row couldn't be deleted; the next removal tries them again. */
  failedFiles: Promise<number>;
}

/** The purge has committed, so nothing here fails it: what is left over is only counted. */
function removeReleased(removal: AssetRemoval, purge: TrashPurgeResult): TrashPurgeOutcome {
  const failedFiles = removeCollectedAssets(removal).then(
    ({ failed }) => failed,
    () => purge.releasedAssets.length,
  );
  return { ...purge, failedFiles };
}

/**
 * Deleting is the way out of a full disk, but even that takes some room at first. Where there is none, each remedy is
 * tried in turn, and at last what is kept in reserve is given up.
 */
export async function onFullDisk<Result>(
  work: () => Promise<Result>,
  ...remedies: (() => Promise<unknown>)[]
): Promise<Result> {
  for (const makeRoom of [...remedies, hasRoom]) {
    try {
      return await work();
    } catch (error) {
      if (!seemsOutOfRoom(error)) throw error;
      await makeRoom();
    }
  }
  return work();
}

/** Deletes files before the rows that name them. What can't be deleted now is tried again after those. */
function deleteFiles({ trash, deleteBytes }: TrashPurgeContext, input: PurgeInput): Promise<void> {
  return inRemovalLine(async () => {
    for (const asset of await trash.listOwnAssets(input)) {
      try {
        await deleteBytes(asset);
      } catch {
        // The others may make room enough.
      }
    }
  });
}

let allErased: Promise<void> = Promise.resolve();

function erase(purge: () => Promise<TrashPurgeResult>, makeRoom: () => Promise<void>) {
  const purged = onFullDisk(purge, makeRoom);
  allErased = Promise.allSettled([allErased, purged]).then(() => {});
  return purged;
}

/** On a full disk an erasure begins with the files, so a conversation can't come back while it runs. */
export async function restoreTrashed(
  db: { restoreConversations(input: ConversationIdsInput): Promise<TrashRestoreResult> },
  input: ConversationIdsInput,
): Promise<TrashRestoreResult> {
  await allErased;
  return db.restoreConversations(input);
}

/** Erases chosen conversations from the trash, and then the files of the attachments that this releases. */
export async function purgeTrashedConversations(
  context: TrashPurgeContext,
  conversationIds: readonly string[],
): Promise<TrashPurgeOutcome> {
  const input = { conversationIds, inUseElsewhere: await context.inUseElsewhere() };
  const purge = () => context.purgeConversations(input);
  return removeReleased(context, await erase(purge, () => deleteFiles(context, input)));
}

/** The same for all conversations whose time in the trash has run out. */
export async function purgeExpiredTrash(context: TrashPurgeContext): Promise<TrashPurgeOutcome> {
  const inUseElsewhere = await context.inUseElsewhere();
  const purge = () => context.purgeExpiredConversations(undefined, undefined, inUseElsewhere);
  const makeRoom = async () =>
    deleteFiles(context, { conversationIds: await context.trash.listExpiredIds(), inUseElsewhere });
  return removeReleased(context, await erase(purge, makeRoom));
}
