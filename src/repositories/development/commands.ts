import type { SqlDriver } from "@/database";
import type { OrvellineDatabase } from "../open";
import { createBaseline } from "./baseline";
import { type FillOptions, fillNotebook } from "./fillNotebook";

/** For development and benchmarks; a production build doesn't load this file. */
export function createDevelopmentCommands(db: OrvellineDatabase, driver: SqlDriver) {
  return {
    fillNotebook: (options: FillOptions = {}) => fillNotebook(db, driver, options),
    baseline: createBaseline(db, driver),
  };
}
