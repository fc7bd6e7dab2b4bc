import type { SqlDriver } from "@/database";
import { openOrvellineDatabase } from "@/repositories/open";

const START_MS = Date.UTC(2026, 0, 15);
const DERIVED_TABLES = /^(search_|message_flow_index|sqlite_)/;
/** They count every write, also those of a duplication that was cut off and then erased. */
const CHANGE_COUNTS = /^(content|draft)_changes$/;

/**
 * A notebook whose ids and times depend only on the number of the command that makes them. Two replicas
 * that ran the same commands hold the very same rows, however often one of them was killed in between.
 */
export async function openReplica(driver: SqlDriver) {
  let command = 0;
  let idsMade = 0;
  const db = await openOrvellineDatabase(driver, {
    ids: { create: () => `id-${String(command).padStart(6, "0")}-${String(++idsMade).padStart(5, "0")}` },
    clock: { earliest: 0, now: () => START_MS + command * 60_000 },
  });
  return {
    db,
    beginCommand(number: number) {
      command = number;
      idsMade = 0;
    },
    /** Of every stored row; the derived tables are held against a rebuild instead. */
    async digest(): Promise<string> {
      const tables = await driver.getAllAsync<{ name: string }>(
        "SELECT name FROM sqlite_schema WHERE type = 'table' ORDER BY name",
      );
      let text = "";
      for (const { name } of tables.filter(({ name }) => !DERIVED_TABLES.test(name))) {
        const rows = await driver.getAllAsync<{ key?: string }>(`SELECT * FROM "${name}"`);
        text += JSON.stringify(rows.filter(({ key = "" }) => !CHANGE_COUNTS.test(key)));
      }
      return new Uint8Array(await crypto.subtle.digest("SHA-1", new TextEncoder().encode(text))).join();
    },
  };
}
