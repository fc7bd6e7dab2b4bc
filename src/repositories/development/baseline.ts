import type { SqlDriver, SqlParam } from "@/database";
import { memberAt } from "@/platform/worker/rpc";
import type { OrvellineDatabase } from "../open";

interface Statement {
  method: "runAsync" | "getFirstAsync" | "getAllAsync";
  sql: string;
  params?: readonly SqlParam[];
  changes: number;
}

/** A call of the database object, such as "timeline.getLatestItems". */
interface Call {
  name: string;
  args: unknown[];
}

async function statementsDuring(driver: SqlDriver, work: () => unknown): Promise<Statement[]> {
  const original = { ...driver };
  const statements: Statement[] = [];
  for (const method of ["runAsync", "getFirstAsync", "getAllAsync"] as const) {
    const recording = async (sql: string, params?: readonly SqlParam[]) => {
      const answer = await original[method](sql, params);
      statements.push({
        method,
        sql,
        params,
        changes: method === "runAsync" ? (answer as { changes: number }).changes : 0,
      });
      return answer;
    };
    Object.assign(driver, { [method]: recording });
  }
  try {
    await work();
  } finally {
    Object.assign(driver, original);
  }
  return statements;
}

/**
 * The bare baseline of a call, taken from the call itself so that it can't drift from it: a read's own
 * statements without any mapping, or of a write only the statements that change rows, in one transaction.
 */
export function createBaseline(db: OrvellineDatabase, driver: SqlDriver) {
  let statements: Statement[] = [];
  const perform = (on: object, { name, args }: Call) => memberAt(on, name.split("."))(...args);
  const bare = (sql: string): Statement => ({ method: "runAsync", sql, changes: 0 });
  return {
    async recordRead(call: Call): Promise<void> {
      statements = await statementsDuring(driver, () => perform(db, call));
    },
    /** The write is rolled back, so that `run` can make it for real. */
    async recordWrite(call: Call): Promise<void> {
      const undo = new Error("only recorded");
      const rehearse = () =>
        db
          .transaction(async (db) => {
            await perform(db, call);
            throw undo;
          })
          .catch((error: unknown) => error === undo || Promise.reject(error));
      const writes = (await statementsDuring(driver, rehearse)).filter(({ changes }) => changes > 0);
      statements = [bare("BEGIN"), ...writes, bare("COMMIT")];
    },
    /** Runs what was recorded last and answers the rows as the engine gave them. */
    async run(): Promise<unknown[]> {
      const answers: unknown[] = [];
      for (const { method, sql, params } of statements) answers.push(await driver[method](sql, params));
      return answers;
    },
  };
}
