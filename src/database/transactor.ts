import type { SqlDriver } from "./driver";

export type TransactionBody<T> = (tx: TransactionScope) => Promise<T>;

/**
 * Where work runs: the `Transactor` itself for a flow outside any transaction, or the scope that a body
 * is handed. A transaction is handed down, never guessed: only a call on a body's own scope joins it.
 */
export interface TransactionScope {
  readonly driver: SqlDriver;
  readonly inTransaction: boolean;
  /** A transaction that waits for its turn, or a savepoint of the transaction that this scope belongs to. */
  run<T>(body: TransactionBody<T>): Promise<T>;
  /**
   * For work in several transactions. The body runs them on the scope that it is handed, and no other write comes
   * between two of them; a read does, where the body gives way. Called inside a transaction, `takeTurn` makes
   * savepoints of that transaction instead.
   */
  takeTurn<T>(body: (turn: TransactionScope) => Promise<T>): Promise<T>;
  /** Runs the callback after the outermost commit and never after a rollback; outside a transaction, at once. */
  afterCommit(callback: () => void): void;
}

export interface TransactorOptions {
  /** For development and tests: see `waitForTurnOfAnother`. */
  waitForTurn?(turn: Promise<void>): Promise<void>;
}

/** What the scopes of one transaction share. */
interface OpenTransaction {
  pendingAfterCommit: (() => void)[];
  /** The error with which the engine ended the transaction by itself, if it did. */
  aborted: { error: unknown } | null;
}

/** Serialises all transactions of one connection, first come first served. */
export class Transactor implements TransactionScope {
  private savepointSeq = 0;
  private queue: Promise<void> = Promise.resolve();
  private open: OpenTransaction | null = null;
  private waitingForCommit: (() => void)[] = [];

  constructor(
    readonly driver: SqlDriver,
    private readonly options: TransactorOptions = {},
  ) {}

  get inTransaction(): boolean {
    return this.open !== null;
  }

  /** Calls it at once, because a caller of this one is outside any transaction. */
  afterCommit(callback: () => void): void {
    callback();
  }

  /** Runs the body in a turn of its own without a transaction: no write can come between its reads. */
  async exclusive<T>(body: () => Promise<T>): Promise<T> {
    const previous = this.queue;
    let endTurn = () => {};
    const ended = new Promise<void>((resolve) => {
      endTurn = resolve;
    });
    this.queue = previous.then(() => ended);
    try {
      await (this.options.waitForTurn?.(previous) ?? previous);
      return await body();
    } finally {
      endTurn();
    }
  }

  /** Resolves when the next transaction has been committed. */
  nextCommit(): Promise<void> {
    return new Promise((resolve) => this.waitingForCommit.push(resolve));
  }

  run<T>(body: TransactionBody<T>): Promise<T> {
    return this.exclusive(() => this.runOutermost(body));
  }

  takeTurn<T>(body: (turn: TransactionScope) => Promise<T>): Promise<T> {
    const turn: TransactionScope = {
      driver: this.driver,
      inTransaction: false,
      run: (body) => this.runOutermost(body),
      takeTurn: (body) => body(turn),
      afterCommit: (callback) => callback(),
    };
    return this.exclusive(() => body(turn));
  }

  private async runOutermost<T>(body: TransactionBody<T>): Promise<T> {
    await this.driver.runAsync("BEGIN");
    const transaction: OpenTransaction = { pendingAfterCommit: [], aborted: null };
    this.open = transaction;
    let result: T;
    try {
      result = await this.runInScope(transaction, body);
      await this.driver.runAsync("COMMIT");
    } catch (error) {
      await this.driver.runAsync("ROLLBACK").catch(() => {});
      throw error;
    } finally {
      this.open = null;
    }
    for (const wake of this.waitingForCommit.splice(0)) wake();
    for (const callback of transaction.pendingAfterCommit) callback();
    return result;
  }

  private async runNested<T>(transaction: OpenTransaction, body: TransactionBody<T>): Promise<T> {
    const savepoint = `sp${++this.savepointSeq}`;
    const callbacksBefore = transaction.pendingAfterCommit.length;
    const exec = (sql: string) => this.issue(transaction, () => this.driver.execAsync(sql));
    await exec(`SAVEPOINT ${savepoint}`);
    try {
      const result = await this.runInScope(transaction, body);
      await exec(`RELEASE ${savepoint}`);
      return result;
    } catch (error) {
      transaction.pendingAfterCommit.length = callbacksBefore;
      await exec(`ROLLBACK TO ${savepoint}`);
      await exec(`RELEASE ${savepoint}`);
      throw error;
    }
  }

  private async runInScope<T>(transaction: OpenTransaction, body: TransactionBody<T>): Promise<T> {
    let ended = false;
    let nestedOpen = false;
    const assertLive = () => {
      if (ended) throw new Error("transaction context used after its run has ended");
    };
    const guarded = <R>(statement: () => Promise<R>) =>
      this.issue(transaction, () => {
        assertLive();
        return statement();
      });
    const { driver } = this;
    const scope: TransactionScope = {
      inTransaction: true,
      driver: {
        ...driver,
        execAsync: (sql) => guarded(() => driver.execAsync(sql)),
        runAsync: (sql, params) => guarded(() => driver.runAsync(sql, params)),
        getFirstAsync: (sql, params) => guarded(() => driver.getFirstAsync(sql, params)),
        getAllAsync: (sql, params) => guarded(() => driver.getAllAsync(sql, params)),
      },
      afterCommit(callback) {
        assertLive();
        transaction.pendingAfterCommit.push(callback);
      },
      takeTurn: (body) => body(scope),
      run: async (nested) => {
        assertLive();
        if (nestedOpen) throw new Error("a second nested call was started while one is open");
        nestedOpen = true;
        try {
          return await this.runNested(transaction, nested);
        } finally {
          nestedOpen = false;
        }
      },
    };
    try {
      const result = await body(scope);
      if (transaction.aborted) throw transaction.aborted.error;
      return result;
    } finally {
      ended = true;
    }
  }

  /** Once the engine has ended the transaction, the rest of the body would commit statement by statement. */
  private async issue<R>(transaction: OpenTransaction, statement: () => Promise<R>): Promise<R> {
    if (transaction.aborted) throw transaction.aborted.error;
    try {
      return await statement();
    } catch (error) {
      if (this.open === transaction && !this.driver.isTransactionOpen()) transaction.aborted = { error };
      throw error;
    }
  }
}
