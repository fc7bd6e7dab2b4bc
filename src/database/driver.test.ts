/*
 * Runs the in-memory driver against a real database to pin down what callers rely on: row counts,
 * values that come back unchanged, and errors that leave a statement usable.
 */
import { expect, it } from "vitest";
import { openMemoryDriver } from "./memory";

// The trigger writes two log rows for each inserted row, so six rows are written in all, but only
// two count.
it("counts only the rows that the statement itself changed", async () => {
  const driver = await openMemoryDriver();
  await driver.execAsync(`CREATE TABLE t (a); CREATE TABLE log (a);
    CREATE TRIGGER logged AFTER INSERT ON t BEGIN INSERT INTO log VALUES (1); INSERT INTO log VALUES (2); END;`);
  const changes = async (sql: string) => (await driver.runAsync(sql)).changes;
  expect(await changes("INSERT INTO t VALUES (1), (2)")).toBe(2);
  // SQLite's own count stays at that of the last INSERT, UPDATE or DELETE, so a statement of
  // another kind must not pass it on.
  expect(await changes("SAVEPOINT s")).toBe(0);
  expect(await changes("WITH x AS (SELECT 1) SELECT * FROM x")).toBe(0);
  expect(await changes("DELETE FROM t WHERE a = 9")).toBe(0);
  expect(await driver.getFirstAsync("SELECT a FROM t WHERE a = 9")).toBeNull();
});

it.each([null, 0, 1.5, 1_798_000_000_123, "", "é🙂", "\uFEFFlead", "cut\0here"])(
  "gives %j back as it was",
  async (value) => {
    const driver = await openMemoryDriver();
    expect(await driver.getAllAsync("SELECT ?1 AS a, ?1 AS b", [value])).toEqual([{ a: value, b: value }]);
  },
);

// Both runs use the same SQL text, so the failed run must leave nothing behind that spoils the
// next.
it("fails with the engine's message and runs the same statement again afterwards", async () => {
  const driver = await openMemoryDriver();
  await driver.execAsync(`CREATE TABLE t (a);
    CREATE TRIGGER guard BEFORE INSERT ON t WHEN NEW.a < 0 BEGIN SELECT RAISE(ABORT, 'no negatives'); END;`);
  await expect(driver.runAsync("INSERT INTO t VALUES (?)", [-1])).rejects.toThrow("no negatives");
  expect(await driver.runAsync("INSERT INTO t VALUES (?)", [1])).toEqual({ changes: 1 });
});
