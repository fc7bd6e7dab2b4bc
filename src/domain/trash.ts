import { DAY_MS, TRASH_RETENTION_DAYS } from "./limits";

/** When a deleted conversation becomes due for purging. */
export function trashPurgeAt(deletedAt: number, retentionDays = TRASH_RETENTION_DAYS): number {
  return deletedAt + retentionDays * DAY_MS;
}

/** Days until the purge; a part of a day counts as a whole one. Never negative. */
export function trashDaysLeft(deletedAt: number, now: number, retentionDays = TRASH_RETENTION_DAYS): number {
  return Math.max(0, Math.ceil((trashPurgeAt(deletedAt, retentionDays) - now) / DAY_MS));
}
