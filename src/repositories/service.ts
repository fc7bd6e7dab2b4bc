/*
 * Opens the database on the worker's side of a port and makes its members callable from the other
 * side. Since functions can't be sent in a message, open keeps the members in the service and
 * returns only a tree of their names. Events, diagnostic records and progress travel the other way
 * as notices.
 */
import {
  DatabaseOpenError,
  type SqlDriver,
  startCountingChanges,
  uuidIdGenerator,
  waitForTurnOfAnother,
} from "@/database";
import { createDiagnostics } from "@/domain";
import { monotonicNow } from "@/platform/idle";
import { type RpcPort, sendNotice } from "@/platform/worker/rpc";
import { withListFirst } from "./listFirst";
import { openOrvellineDatabase } from "./open";
import type { DatabaseShape, MemberNames } from "./remote";

/**
 * Marks a function with true and descends into anything else: { a: fn, b: { c: fn } } becomes { a:
 * true, b: { c: true } }. A member must therefore be a function or an object of such members.
 */
function namesOf(members: object): MemberNames {
  const entries = Object.entries(members).map(([name, member]) => [
    name,
    typeof member === "function" || namesOf(member),
  ]);
  return Object.fromEntries(entries);
}

/** The worker's side of the database object: opens it, names its members, and posts its events and records. */
export function createDatabaseService(
  port: RpcPort,
  openDriver: (name: string, directory?: string) => Promise<SqlDriver>,
) {
  const diagnostics = createDiagnostics(
    { record: (record) => sendNotice(port, "record", record) },
    monotonicNow,
  );
  const service = {
    /** What the page may call; empty until a database is open. */
    members: {} as { close?(): Promise<void> },
    async open(name: string, directory?: string): Promise<DatabaseShape> {
      // The cause is recorded here, then wrapped, so that the caller sees a DatabaseOpenError.
      const driver = await openDriver(name, directory).catch((error: unknown) => {
        diagnostics.report("database_open_failed", error);
        throw new DatabaseOpenError("open", error);
      });
      const db = await openOrvellineDatabase(driver, {
        ids: uuidIdGenerator,
        diagnostics,
        countsLater: true,
        ...(__DEVELOPMENT_BUILD__ && { waitForTurn: waitForTurnOfAnother }),
      });
      // What is taken out here isn't offered as a member: events are forwarded as notices below,
      // and a transaction's body is a function, which can't be sent.
      const { localUserId, schemaVersion, events, transaction: _bodiesCannotCross, ...members } = db;
      if (__DEVELOPMENT_BUILD__) {
        // Imported on demand, so the module is loaded only in development builds.
        const { createDevelopmentCommands } = await import("./development/commands");
        const onProgress = (done: number) => sendNotice(port, "progress", done);
        Object.assign(members, { development: createDevelopmentCommands(db, driver, onProgress) });
      }
      events.subscribe((event) => sendNotice(port, "event", event));
      // Compiling the many triggers would delay every start.
      service.members = withListFirst(members, () => startCountingChanges(driver));
      return { localUserId, schemaVersion, members: namesOf(members) };
    },
  };
  return service;
}
