import {
  type Clock,
  type IdGenerator,
  prepareDatabase,
  type SqlDriver,
  systemClock,
  Transactor,
  type TransactorOptions,
} from "@/database";
import { createDomainEventBus, type Diagnostics, type DomainEventBus, noopDiagnostics } from "@/domain";
import { createRepositoryContext, type RepositoryContext, withTransaction } from "./context";
import { eraseCutOffCopies } from "./duplicate/command";
import { createMembers } from "./members";
import { createPortable } from "./portable/repository";

export interface OpenDatabaseOptions extends TransactorOptions {
  ids: IdGenerator;
  clock?: Clock;
  diagnostics?: Diagnostics;
  /** See `prepareDatabase`. */
  countsLater?: boolean;
}

/** What works inside a transaction as well as outside. */
export interface BoundDatabase extends ReturnType<typeof createMembers> {
  localUserId: string;
  schemaVersion: number;
  events: DomainEventBus;
  /** Several operations as one. The body must use the object that it is handed: any other waits for it. */
  transaction<T>(body: (db: BoundDatabase) => Promise<T>): Promise<T>;
}

/** The one record through which the whole app reads and changes its data. */
export interface OrvellineDatabase extends BoundDatabase {
  portable: ReturnType<typeof createPortable>;
  close(): Promise<void>;
}

/** Brings the file up to date and builds the database object. Fails only with `DatabaseOpenError`. */
export async function openOrvellineDatabase(
  driver: SqlDriver,
  { ids, clock = systemClock, diagnostics = noopDiagnostics, waitForTurn, countsLater }: OpenDatabaseOptions,
): Promise<OrvellineDatabase> {
  const transactor = new Transactor(driver, { waitForTurn });
  const events = createDomainEventBus((_type, error) =>
    diagnostics.report("domain_event_listener_failed", error),
  );
  const { localUserId, schemaVersion } = await prepareDatabase(transactor, {
    ids,
    clock,
    diagnostics,
    countsLater,
  });

  const bind = (ctx: RepositoryContext): BoundDatabase => ({
    localUserId,
    schemaVersion,
    ...createMembers(ctx),
    events,
    transaction: (body) => withTransaction(ctx, (ctx) => body(bind(ctx))),
  });

  const ctx = createRepositoryContext(transactor, { ids, clock, localUserId }, (event) => events.emit(event));
  // A full disk must not lock the notebook. The next purge of the trash tries again.
  await eraseCutOffCopies(ctx).catch((error) => diagnostics.report("cut_off_copy_not_erased", error));
  return { ...bind(ctx), portable: createPortable(ctx, transactor), close: () => driver.closeAsync() };
}
