import * as databaseErrors from "@/database/errors";
import {
  createDomainEventBus,
  type Diagnostics,
  type DomainEvent,
  domainErrorKinds,
  noopDiagnostics,
} from "@/domain";
import { DEFAULT_DATABASE_NAME } from "@/platform/storage/storageDirectories";
import { dataWorker } from "@/platform/worker/dataWorker";
import type { Caller } from "@/platform/worker/rpc";
import type { createDevelopmentCommands } from "./development/commands";
import * as repositoryErrors from "./errors";
import { dropSupersededSearches } from "./newestSearch";
import type { OrvellineDatabase } from "./open";

/** A tree of names whose leaves are operations. */
export interface MemberNames {
  [name: string]: true | MemberNames;
}

export interface DatabaseShape {
  localUserId: string;
  schemaVersion: number;
  members: MemberNames;
}

type OnPage<Member> = Member extends { within: unknown } ? Omit<Member, "within"> : Member;

/** The database object as screens hold it: every member but `transaction`, each call one round trip. */
export type DatabaseClient = {
  [Name in Exclude<keyof OrvellineDatabase, "transaction">]: OnPage<OrvellineDatabase[Name]>;
} & {
  /** Only in builds for development. */
  development?: ReturnType<typeof createDevelopmentCommands> & {
    /** Sets the one listener for the progress of a long command. */
    onProgress(listener: (done: number) => void): void;
  };
};

const ERROR_KINDS = { RangeError, ...domainErrorKinds, ...databaseErrors, ...repositoryErrors };

function remoteMembers(caller: Caller, names: MemberNames, path: string[]): object {
  const entries = Object.entries(names).map(([name, inner]) => {
    const here = [...path, name];
    return [
      name,
      inner === true
        ? (...args: unknown[]) => caller.call(here, args, ERROR_KINDS)
        : remoteMembers(caller, inner, here),
    ];
  });
  return Object.fromEntries(entries);
}

/** Has the worker behind `caller` open the file. A command's events are delivered before its promise resolves. */
export async function connectDatabase(
  caller: Caller,
  name: string,
  diagnostics: Diagnostics,
  directory?: string,
): Promise<DatabaseClient> {
  const events = createDomainEventBus((_type, error) =>
    diagnostics.report("domain_event_listener_failed", error),
  );
  caller.onNotice<DomainEvent>("event", events.emit);
  const { members, ...values } = await caller.call<DatabaseShape>(
    ["database", "open"],
    [name, directory],
    ERROR_KINDS,
  );
  const remote = remoteMembers(caller, members, ["database", "members"]) as DatabaseClient;
  if (remote.development) remote.development.onProgress = (listener) => caller.onNotice("progress", listener);
  return { ...values, ...remote, search: dropSupersededSearches(remote.search), events };
}

/** Opens the file in this page's data worker. Fails with `DatabaseOpenError` unless the worker itself has stopped. */
export async function openSqliteOrvellineDatabase(
  name = DEFAULT_DATABASE_NAME,
  diagnostics = noopDiagnostics,
  directory?: string,
): Promise<DatabaseClient> {
  return connectDatabase(dataWorker(), name, diagnostics, directory);
}
