import type { Database, PreparedStatement, Sqlite3Static } from "@sqlite.org/sqlite-wasm";

export type SqlParam = string | number | null;
export type SqlRow = Record<string, SqlParam | Uint8Array>;

/** The only way that SQL is issued. Statements run in call order; errors are the engine's own. */
export interface SqlDriver {
  /** Runs a script of any number of statements, without parameters. */
  execAsync(sql: string): Promise<void>;
  /** `changes` counts the rows that this very statement inserted, updated or deleted. */
  runAsync(sql: string, params?: readonly SqlParam[]): Promise<{ changes: number }>;
  getFirstAsync<Row = SqlRow>(sql: string, params?: readonly SqlParam[]): Promise<Row | null>;
  getAllAsync<Row = SqlRow>(sql: string, params?: readonly SqlParam[]): Promise<Row[]>;
  closeAsync(): Promise<void>;
  /** Asks the engine, because some errors (a full disk) end a transaction by themselves. */
  isTransactionOpen(): boolean;
}

/** An open connection together with the engine that it belongs to. */
export interface SqliteConnection {
  sqlite3: Sqlite3Static;
  db: Database;
}

interface Prepared {
  statement: PreparedStatement;
  writesRows: boolean;
}

const KEPT_STATEMENTS = 256;
const ROW_STATEMENT = /^\s*(insert|update|delete|replace|with)\b/i;
const utf8 = new TextDecoder("utf-8", { ignoreBOM: true });

/**
 * Reads columns straight from the engine. The package's own reader is several times slower, cuts a
 * text at its first NUL and drops a leading U+FEFF.
 */
function createColumnReader({ capi, wasm }: Sqlite3Static) {
  const engine = wasm.exports;
  const bytesAt = (start: number, statement: number, column: number) =>
    wasm.heap8u().subarray(start, start + engine.sqlite3_column_bytes(statement, column));
  const read = (statement: number, column: number) => {
    switch (engine.sqlite3_column_type(statement, column)) {
      case capi.SQLITE_NULL:
        return null;
      case capi.SQLITE_TEXT:
        return utf8.decode(bytesAt(engine.sqlite3_column_text(statement, column), statement, column));
      case capi.SQLITE_BLOB:
        return bytesAt(engine.sqlite3_column_blob(statement, column), statement, column).slice();
      default:
        return engine.sqlite3_column_double(statement, column) as number;
    }
  };
  return read;
}

export function toSqlDriver({ sqlite3, db }: SqliteConnection): SqlDriver {
  const { capi } = sqlite3;
  const readColumn = createColumnReader(sqlite3);
  // In order of last use, so that the first entry is the one to drop.
  const kept = new Map<string, Prepared>();
  const columnNames = new WeakMap<PreparedStatement, string[]>();

  function prepare(sql: string): Prepared {
    let prepared = kept.get(sql);
    if (prepared) kept.delete(sql);
    else {
      const statement = db.prepare(sql);
      const writesRows = ROW_STATEMENT.test(sql) && !capi.sqlite3_stmt_readonly(statement);
      prepared = { statement, writesRows };
    }
    kept.set(sql, prepared);
    for (const [oldestSql, oldest] of kept) {
      if (kept.size <= KEPT_STATEMENTS) break;
      kept.delete(oldestSql);
      oldest.statement.finalize();
    }
    return prepared;
  }

  function forgetStatements() {
    for (const { statement } of kept.values()) statement.finalize();
    kept.clear();
  }

  function query(statement: PreparedStatement, params: readonly SqlParam[] | undefined, limit: number) {
    const pointer = statement.pointer as number;
    const rows: SqlRow[] = [];
    try {
      if (params?.length) statement.bind(params as SqlParam[]);
      let names = columnNames.get(statement);
      while (rows.length < limit && statement.step()) {
        if (!names) {
          names = statement.getColumnNames();
          columnNames.set(statement, names);
        }
        const row: SqlRow = {};
        for (let column = 0; column < names.length; column++) {
          row[names[column] as string] = readColumn(pointer, column);
        }
        rows.push(row);
      }
      return rows;
    } finally {
      try {
        statement.reset(true);
      } catch {
        // Resetting repeats the error of a failed step, which is already on its way.
      }
    }
  }

  return {
    async execAsync(sql) {
      // A changed table changes the columns of a kept `SELECT *`.
      if (/\b(alter|drop)\s/i.test(sql)) forgetStatements();
      db.exec(sql);
    },
    async runAsync(sql, params) {
      const { statement, writesRows } = prepare(sql);
      query(statement, params, Number.POSITIVE_INFINITY);
      // After any other statement the engine still answers the count of the last write.
      return { changes: writesRows ? capi.sqlite3_changes(db) : 0 };
    },
    async getFirstAsync<Row>(sql: string, params?: readonly SqlParam[]) {
      return (query(prepare(sql).statement, params, 1)[0] ?? null) as Row | null;
    },
    async getAllAsync<Row>(sql: string, params?: readonly SqlParam[]) {
      return query(prepare(sql).statement, params, Number.POSITIVE_INFINITY) as Row[];
    },
    async closeAsync() {
      forgetStatements();
      db.close();
    },
    isTransactionOpen: () => db.isOpen() && !capi.sqlite3_get_autocommit(db),
  };
}
