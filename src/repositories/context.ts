import type { Clock, IdGenerator, SqlDriver, TransactionScope } from "@/database";
import type { DomainEvent } from "@/domain";

/** What every repository and command is made from. */
export interface RepositoryContext {
  driver: SqlDriver;
  tx: TransactionScope;
  ids: IdGenerator;
  clock: Clock;
  localUserId: string;
  /** Announces a change: after the outermost commit, and never after a rollback. */
  emit(event: DomainEvent): void;
  /** The same context, bound to another scope. `withTransaction` calls it. */
  boundTo(tx: TransactionScope): RepositoryContext;
}

export function createRepositoryContext(
  tx: TransactionScope,
  shared: Pick<RepositoryContext, "ids" | "clock" | "localUserId">,
  deliver: (event: DomainEvent) => void,
): RepositoryContext {
  return {
    ...shared,
    driver: tx.driver,
    tx,
    emit: (event) => tx.afterCommit(() => deliver(event)),
    boundTo: (inner) => createRepositoryContext(inner, shared, deliver),
  };
}

/**
 * Runs the body as a transaction, or as a savepoint when the context already belongs to one. Name the
 * body's parameter `ctx` as well: it then hides the outer context, which would wait for its own turn.
 */
export function withTransaction<T>(
  ctx: RepositoryContext,
  body: (ctx: RepositoryContext) => Promise<T>,
): Promise<T> {
  return ctx.tx.run((tx) => body(ctx.boundTo(tx)));
}

/** A repository that commands share: `messages.within(ctx)` is the same one inside the caller's transaction. */
export type Shared<Repository> = Repository & { within(ctx: RepositoryContext): Repository };

export function shared<Repository extends object>(
  ctx: RepositoryContext,
  create: (ctx: RepositoryContext) => Repository,
): Shared<Repository> {
  // Not enumerable, so that it is no part of what the page is offered.
  return Object.defineProperty(create(ctx), "within", { value: create }) as Shared<Repository>;
}
