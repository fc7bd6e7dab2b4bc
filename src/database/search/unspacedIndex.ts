import type { Diagnostics } from "@/domain";
import type { SqlDriver, SqlParam } from "../driver";
import type { TransactionScope } from "../transactor";
import { TOKENIZER } from "./fullTextTable";
import { hasUnspaced, separateUnspaced } from "./unspaced";

const DOCUMENTS_PER_PAGE = 500;

/**
 * A table of its own, so that the many tokens of such texts don't change how all others rank. It keeps no
 * text, and its rows have the row ids of their documents.
 */
const createTable = (schema: "main" | "temp") => `
  CREATE VIRTUAL TABLE ${schema}.search_letters USING fts5(text, content = '', contentless_delete = 1, ${TOKENIZER})`;

/** Adds a document that has its row already, if it holds unspaced characters. */
export async function insertUnspaced(driver: SqlDriver, { id, text }: { id: string; text: string }) {
  if (!hasUnspaced(text)) return;
  await driver.runAsync(
    "INSERT INTO search_letters (rowid, text) VALUES ((SELECT rowid FROM search_documents WHERE id = ?), ?)",
    [id, separateUnspaced(text)],
  );
}

/** Adds all documents that meet a condition, page by page, so that memory stays bounded. */
export async function indexUnspaced(
  driver: SqlDriver,
  where = "TRUE",
  params: SqlParam[] = [],
): Promise<void> {
  let after = 0;
  let page: { rowid: number; id: string; text: string }[];
  do {
    page = await driver.getAllAsync(
      `SELECT rowid, id, text FROM search_documents
       WHERE ${where} AND rowid > ? AND length(text) < octet_length(text) ORDER BY rowid LIMIT ${DOCUMENTS_PER_PAGE}`,
      [...params, after],
    );
    for (const document of page) await insertUnspaced(driver, document);
    after = page.at(-1)?.rowid ?? after;
  } while (page.length === DOCUMENTS_PER_PAGE);
}

/** An older version of the app makes and reads this one, which lacks the scripts that came later. */
const FORMER_TABLE = "search_unspaced";

export async function rebuildUnspacedIndex(driver: SqlDriver): Promise<void> {
  const former = [FORMER_TABLE, "temp.search_letters", "main.search_letters"];
  await driver.execAsync(
    former.map((table) => `DROP TABLE IF EXISTS ${table};`).join("") + createTable("main"),
  );
  await indexUnspaced(driver);
}

/**
 * Builds the table for a file that lacks it, or that an older version has written to since. It is only derived, so
 * it needs no migration.
 */
export async function ensureUnspacedIndex(
  driver: SqlDriver,
  transactor: TransactionScope,
  diagnostics: Diagnostics,
): Promise<void> {
  const tables = await driver.getAllAsync<{ name: string }>(
    `SELECT name FROM sqlite_schema WHERE name IN ('search_letters', '${FORMER_TABLE}')`,
  );
  if (tables.length === 1 && tables[0]?.name === "search_letters") return;
  const build = (index: (driver: SqlDriver) => Promise<void>) =>
    transactor
      .run(({ driver }) => index(driver))
      .then(
        () => true,
        (error) => {
          diagnostics.report("search_index_failed", error);
          return false;
        },
      );
  if (await build(rebuildUnspacedIndex)) return;
  // A full disk must not lock the notebook. It gets the table in memory, and the next start tries again.
  await driver.execAsync(createTable("temp"));
  await build(indexUnspaced);
}
