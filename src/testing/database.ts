import { type Clock, type IdGenerator, type SqlDriver, Transactor, waitForTurnOfAnother } from "@/database";
import { openMemoryDriver } from "@/database/memory";
import type { DomainEvent } from "@/domain";
import { createRepositoryContext, type RepositoryContext } from "@/repositories/context";
import { type OrvellineDatabase, openOrvellineDatabase } from "@/repositories/open";

export const TEST_START_MS = Date.UTC(2026, 0, 15, 12);

/** Stands still until the test moves it. */
export interface HeldClock extends Clock {
  earliest: number;
  set(timeMs: number): void;
  advance(byMs?: number): void;
}

export function createHeldClock(startMs = TEST_START_MS): HeldClock {
  let time = startMs;
  return {
    earliest: 0,
    now: () => time,
    set(timeMs) {
      time = timeMs;
    },
    advance(byMs = 1000) {
      time += byMs;
    },
  };
}

/** "id-000001", "id-000002", …: a later id sorts after an earlier one. */
export function createCountingIds(prefix = "id"): IdGenerator {
  let count = 0;
  return { create: () => `${prefix}-${String(++count).padStart(6, "0")}` };
}

export interface TestDatabase {
  db: OrvellineDatabase;
  /** For raw checks, and for rows that no command would write. */
  driver: SqlDriver;
  /** For functions below the database object. It has a queue of its own: don't overlap it with `db`. */
  ctx: RepositoryContext;
  clock: HeldClock;
  ids: IdGenerator;
  /** Every event delivered so far; `events.length = 0` forgets them. */
  events: DomainEvent[];
}

/** A new notebook in memory, on the product's engine. One with a `name` can be closed and opened again. */
export async function openTestDatabase(
  options: { name?: string; clock?: HeldClock; ids?: IdGenerator } = {},
): Promise<TestDatabase> {
  const { name, clock = createHeldClock(), ids = createCountingIds() } = options;
  const driver = await openMemoryDriver(name);
  const db = await openOrvellineDatabase(driver, { ids, clock, waitForTurn: waitForTurnOfAnother });
  const events: DomainEvent[] = [];
  db.events.subscribe((event) => events.push(event));
  const ctx = createRepositoryContext(
    new Transactor(driver, { waitForTurn: waitForTurnOfAnother }),
    { ids, clock, localUserId: db.localUserId },
    (event) => db.events.emit(event),
  );
  return { db, driver, ctx, clock, ids, events };
}
