import { type SqlDriver, toFtsQuery } from "@/database";
import type { OrvellineDatabase } from "../open";
import { createBaseline } from "./baseline";
import { type FillOptions, fillNotebook } from "./fillNotebook";

/** For development and benchmarks; a production build doesn't load this file. */
export function createDevelopmentCommands(db: OrvellineDatabase, driver: SqlDriver) {
  return {
    fillNotebook: (options: FillOptions = {}) => fillNotebook(db, driver, options),
    /** The least that a search by one word must do. */
    rankAlone: (word: string) =>
      driver.getAllAsync(
        "SELECT rowid, bm25(search_fts) FROM search_fts WHERE search_fts MATCH ? ORDER BY 2 LIMIT 30",
        [toFtsQuery(word)],
      ),
    baseline: createBaseline(db, driver),
  };
}
