// A migration runs `rebuildSearchMarks` too, so that may name only the columns that exist by then.
import type { SqlDriver, SqlParam } from "../driver";
import { documentMarks } from "./documentMarks";

const DOCUMENTS_PER_PAGE = 500;
const PAIRS_PER_STATEMENT = 250;

interface DocumentText {
  id: string;
  text: string;
}

/** Adds the marks of these documents. */
export async function insertMarks(driver: SqlDriver, documents: readonly DocumentText[]): Promise<void> {
  const pairs = documents.flatMap(({ id, text }) => documentMarks(text).map((mark) => [mark, id]));
  for (let start = 0; start < pairs.length; start += PAIRS_PER_STATEMENT) {
    // As one JSON text, so that one prepared statement serves every count.
    await driver.runAsync(
      "INSERT OR IGNORE INTO search_marks (mark, document_id) SELECT value ->> 0, value ->> 1 FROM json_each(?)",
      [JSON.stringify(pairs.slice(start, start + PAIRS_PER_STATEMENT))],
    );
  }
}

/** Gives copies of messages the marks of their originals, in the table's own order, which is the quickest to write. */
export async function copyMarks(driver: SqlDriver, copies: string): Promise<void> {
  await driver.runAsync(
    `INSERT INTO search_marks (mark, document_id)
     SELECT original.mark, 'message_text:' || copy.value
     FROM json_each(?) copy CROSS JOIN search_marks original ON original.document_id = 'message_text:' || copy.key
     ORDER BY 1, 2`,
    [copies],
  );
}

/** Adds the marks of all documents that meet a condition, page by page, so that memory stays bounded. */
export async function indexMarks(driver: SqlDriver, where = "TRUE", params: SqlParam[] = []): Promise<void> {
  let after = "";
  let page: DocumentText[];
  do {
    page = await driver.getAllAsync<DocumentText>(
      `SELECT id, text FROM search_documents WHERE ${where} AND id > ? ORDER BY id LIMIT ${DOCUMENTS_PER_PAGE}`,
      [...params, after],
    );
    await insertMarks(driver, page);
    after = page.at(-1)?.id ?? after;
  } while (page.length === DOCUMENTS_PER_PAGE);
}

export async function rebuildSearchMarks(driver: SqlDriver): Promise<void> {
  await driver.runAsync("DELETE FROM search_marks");
  await indexMarks(driver);
}
