import { type SqlDriver, toFtsQuery } from "@/database";
import type { OrvellineDatabase } from "../open";
import { copyBare } from "./bareCopy";
import { createBaseline } from "./baseline";
import { type FillOptions, fillNotebook } from "./fillNotebook";
import { ensureTimelineFixture, seedTimelineFixture, type TimelineFixture } from "./timelineFixture";

/** For development and benchmarks; a production build doesn't load this file. */
export function createDevelopmentCommands(
  db: OrvellineDatabase,
  driver: SqlDriver,
  onProgress: (done: number) => void,
) {
  return {
    fillNotebook: (options: FillOptions = {}) => fillNotebook(db, driver, options),
    /** Writes the benchmark's messages in one transaction; into a conversation that isn't `fresh`, only the missing. */
    writeTimelineFixture: (fixture: TimelineFixture, fresh: boolean) =>
      db.transaction(({ messages: repository, localUserId: authorId }) =>
        (fresh ? seedTimelineFixture : ensureTimelineFixture)({
          ...fixture,
          repository,
          authorId,
          onProgress,
        }),
      ),
    /** The least that a search by one word must do. */
    rankAlone: (word: string) =>
      driver.getAllAsync(
        "SELECT rowid, bm25(search_fts) FROM search_fts WHERE search_fts MATCH ? ORDER BY 2 LIMIT 30",
        [toFtsQuery(word)],
      ),
    /** The least that duplicating a conversation must do. */
    copyBare: (conversationId: string) => copyBare(driver, conversationId),
    baseline: createBaseline(db, driver),
  };
}
