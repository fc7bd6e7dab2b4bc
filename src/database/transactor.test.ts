/*
 * Runs the `Transactor` on an in-memory SQLite database and compares two traces: the rows that
 * were stored and the events that callbacks pushed after a commit. A write that is undone must
 * show up in neither. Barriers and calls that aren't awaited at once create the overlaps between
 * flows.
 */
import { describe, expect, it, vi } from "vitest";
import { openMemoryDriver } from "./memory";
import { waitForTurnOfAnother } from "./ownTurn";
import { type TransactionScope, Transactor } from "./transactor";

async function setUp() {
  const driver = await openMemoryDriver();
  // The primary key makes a repeated text fail, which gives the tests a simple way to break a
  // write.
  await driver.execAsync("PRAGMA foreign_keys = ON; CREATE TABLE notes (text TEXT PRIMARY KEY)");
  const events: string[] = [];
  return {
    driver,
    events,
    transactor: new Transactor(driver, { waitForTurn: waitForTurnOfAnother }),
    // Reads through the driver itself, so it takes no turn and sees whatever is stored at that
    // moment.
    rows: async () =>
      (await driver.getAllAsync("SELECT text FROM notes ORDER BY rowid")).map((row) => row.text),
    async write(tx: TransactionScope, text: string) {
      await tx.driver.runAsync("INSERT INTO notes VALUES (?)", [text]);
      tx.afterCommit(() => events.push(text));
    },
  };
}

/**
 * A promise's executor runs at once, so `open` is already the resolver when it is returned.
 */
function barrier() {
  let open = () => {};
  const opened = new Promise<void>((resolve) => {
    open = resolve;
  });
  return { open, opened };
}

describe("Transactor", () => {
  it("keeps another flow out of an open transaction", async () => {
    const { transactor, write, rows, events } = await setUp();
    const [written, released] = [barrier(), barrier()];
    const a = transactor.run(async (tx) => {
      await write(tx, "A");
      written.open();
      await released.opened;
      throw new Error("A fails");
    });
    // From here A has written but can't end, so B is requested while A's transaction is certainly
    // open.
    await written.opened;
    const b = transactor.run((tx) => write(tx, "B"));
    // Outside a transaction's context the callback runs immediately, even though A's transaction
    // is still open.
    transactor.afterCommit(() => events.push("outside"));
    expect(events).toEqual(["outside"]);
    released.open();
    await expect(a).rejects.toThrow("A fails");
    await b;
    // Had B written inside A's transaction, A's rollback would have taken its row along.
    expect(await rows()).toEqual(["B"]);
    expect(events).toEqual(["outside", "B"]);
  });

  it("undoes only a failed savepoint, and numbers savepoints across transactions", async () => {
    const { transactor, driver, write, rows, events } = await setUp();
    const exec = vi.spyOn(driver, "execAsync");
    await transactor.run(async (tx) => {
      await write(tx, "before");
      const nested = tx.run(async (tx) => {
        await write(tx, "inside");
        // The repeated key fails after "inside" was stored, so the savepoint has to undo that row
        // and drop its event as well.
        await write(tx, "before");
      });
      await expect(nested).rejects.toThrow("UNIQUE");
      await write(tx, "after");
      // Callbacks wait for the outermost commit, not for the end of a savepoint.
      expect(events).toEqual([]);
    });
    // The second savepoint gets the name sp2 although it is the first in its transaction.
    await transactor.run((tx) => tx.run((tx) => write(tx, "later")));
    expect(await rows()).toEqual(["before", "after", "later"]);
    expect(events).toEqual(["before", "after", "later"]);
    expect(exec.mock.calls.flat().filter((sql) => sql.startsWith("SAVEPOINT"))).toEqual([
      "SAVEPOINT sp1",
      "SAVEPOINT sp2",
    ]);
  });

  it("grants turns in call order, each after the callbacks of the one before", async () => {
    const { transactor, write, events } = await setUp();
    await Promise.all([
      transactor.run((tx) => write(tx, "first")),
      transactor.exclusive(async () => void events.push(`exclusive, open: ${transactor.inTransaction}`)),
      transactor.takeTurn(async (turn) => {
        // Both transactions belong to one turn, so "third", which is already waiting, can't get in
        // between.
        for (const step of ["step 1", "step 2"]) await turn.run((tx) => write(tx, step));
      }),
      transactor.run((tx) => write(tx, "third")),
    ]);
    expect(events).toEqual(["first", "exclusive, open: false", "step 1", "step 2", "third"]);
  });

  it("rolls back and emits nothing when the commit fails", async () => {
    const { transactor, driver, write, rows, events } = await setUp();
    // A deferred key is checked at the commit, so the insert below succeeds and the commit is what
    // fails.
    await driver.execAsync("CREATE TABLE links (text REFERENCES notes DEFERRABLE INITIALLY DEFERRED)");
    const run = transactor.run(async (tx) => {
      await write(tx, "note");
      await tx.driver.runAsync("INSERT INTO links VALUES ('missing')");
    });
    await expect(run).rejects.toThrow("FOREIGN KEY");
    expect([await rows(), events]).toEqual([[], []]);
  });

  it("refuses the rest of a body once a full disk has ended its transaction", async () => {
    const { transactor, driver, write, rows, events } = await setUp();
    await driver.execAsync("PRAGMA max_page_count = 8");
    const run = transactor.run(async (tx) => {
      await write(tx, "first");
      // The body swallows the error and goes on, yet the whole run must still reject. SQLite may
      // end the transaction by itself when the disk is full, and a later write would then be
      // stored at once.
      await tx.run((tx) => write(tx, "x".repeat(100_000))).catch(() => {});
      await write(tx, "would commit by itself");
    });
    await expect(run).rejects.toThrow("full");
    // The failed run must leave the transactor usable for the next one.
    await transactor.run((tx) => write(tx, "next"));
    expect([await rows(), events]).toEqual([["next"], ["next"]]);
  });

  it("catches a context that is misused", async () => {
    const { transactor, write } = await setUp();
    const leaked = await transactor.run(async (tx) => tx);
    await expect(write(leaked, "late")).rejects.toThrow("after its run has ended");
    await transactor.run(async (tx) => {
      // Not awaited yet, so the second nested call starts while this one is open. The first must
      // still finish normally.
      const first = tx.run((tx) => write(tx, "one"));
      await expect(tx.run((tx) => write(tx, "two"))).rejects.toThrow("second nested call");
      await first;
    });
  });

  it("fails what waits for its own transaction, names the place, and lets others wait", async () => {
    const { transactor, write, rows } = await setUp();
    const outer = (text: string) => transactor.run((tx) => write(tx, text));
    // Each body waits for a turn that can't come before its own transaction ends: directly, beside
    // a nested call, and from inside one.
    const bodies: ((tx: TransactionScope) => Promise<unknown>)[] = [
      () => outer("never"),
      async (tx) => {
        await write(tx, "undone");
        await Promise.all([tx.run(async () => {}), outer("never")]);
      },
      (tx) => tx.run(() => transactor.exclusive(rows)),
    ];
    for (const body of bodies) {
      const stuck = transactor.run(body);
      // This call comes from outside the stuck body, so it only has to wait and must succeed.
      const other = outer("other");
      await expect(stuck).rejects.toThrow(/waits for itself.*transactor\.test/s);
      await other;
      // "other" is a primary key, so the next round could not insert it again.
      await transactor.run((tx) => tx.driver.runAsync("DELETE FROM notes"));
    }
    await expect(transactor.takeTurn(() => outer("never"))).rejects.toThrow("waits for itself");
    // By the time this callback runs the transaction is over, so asking for a new one is no wait
    // for itself.
    await transactor.run(async (tx) => tx.afterCommit(() => void outer("after the commit")));
    // Queues behind the run that the callback started, so its row is stored before the check.
    await transactor.exclusive(async () => {});
    expect(await rows()).toEqual(["after the commit"]);
  });
});
