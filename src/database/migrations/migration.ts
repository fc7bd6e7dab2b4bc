import type { SqlDriver } from "../driver";

export interface Migration {
  version: number;
  name: string;
  /**
   * One script, run as a whole. A restore brings an earlier copy without migrations, so what this does to rows,
   * `repositories/portable/restore.ts` must do again.
   */
  sql: string;
  /** Work that the script can't express; runs after it, in the same transaction. */
  backfill?: (driver: SqlDriver) => Promise<void>;
}
