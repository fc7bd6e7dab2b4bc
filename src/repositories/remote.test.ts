/*
 * Exercises the page's side of the database through a test worker connection, and compares it with
 * the object opened directly. The cases cover the object's members, the order of events and
 * answers, errors that cross the connection, searches that overtake each other, and a worker that
 * stops. Tests that need a broken file pass in a memory driver and close it, before or after
 * opening.
 */
import { describe, expect, it, onTestFinished } from "vitest";
import { openMemoryDriver } from "@/database/memory";
import { MessageTooLongError } from "@/domain";
import { onUnexpectedFailure } from "@/platform/failures";
import { openTestDatabase } from "@/testing/database";
import { openRemoteDatabase } from "@/testing/remoteDatabase";
import { ConversationNotFoundError, DatabaseOpenError } from "./client";

describe("the page's database object", () => {
  it("has every member but `transaction`", async () => {
    const { transaction: _, ...inWorker } = (await openTestDatabase()).db;
    const { development: __, ...onPage } = (await openRemoteDatabase()).db;
    // Functions on the two sides are different objects, so only their names and types are
    // compared, one level deep.
    const names = (db: object) =>
      Object.fromEntries(
        Object.entries(db).map(([name, member]) => [
          name,
          typeof member === "object" ? Object.keys(member) : typeof member,
        ]),
      );
    expect(names(onPage)).toEqual(names(inWorker));
  });

  it("delivers a command's events before its answer", async () => {
    const { db } = await openRemoteDatabase();
    const log: string[] = [];
    db.events.subscribe((event) => log.push(event.type));
    await db.conversations.createConversation({});
    // Nothing is awaited between the answer and this check, so an event delivered late would fail
    // it.
    expect(log).toEqual(["conversation.created"]);
  });

  it("rebuilds errors as their own kind, with their fields and their cause", async () => {
    const { db } = await openRemoteDatabase();
    const failure = (call: Promise<unknown>) => call.catch((error: unknown) => error);
    const { id } = await db.conversations.createConversation({});
    const tooLong = await failure(db.sendMessage({ conversationId: id, text: "x".repeat(10_001) }));
    expect(tooLong).toBeInstanceOf(MessageTooLongError);
    expect(tooLong).toMatchObject({ name: "MessageTooLongError", length: 10_001 });
    expect(await failure(db.conversations.renameConversation("gone", "Title"))).toBeInstanceOf(
      ConversationNotFoundError,
    );

    const driver = await openMemoryDriver();
    await driver.closeAsync();
    // The driver is closed already, so opening fails in the worker and the error has to arrive
    // with its kind and cause.
    const unopened = await failure(openRemoteDatabase(async () => driver));
    expect(unopened).toBeInstanceOf(DatabaseOpenError);
    expect(unopened).toMatchObject({ kind: "open", retryable: true, cause: { name: "SQLite3Error" } });
  });

  it("reports a failure that no caller expects, but no refusal", async () => {
    const driver = await openMemoryDriver();
    const { db } = await openRemoteDatabase(async () => driver);
    const log: string[] = [];
    onTestFinished(onUnexpectedFailure((code, error) => log.push(`${code} ${(error as Error).name}`)));
    await expect(db.conversations.renameConversation("gone", "Title")).rejects.toThrow();
    await driver.closeAsync();
    await expect(db.conversationList.listConversations()).rejects.toThrow();
    // The refused rename leaves no entry; only the call on the closed driver does.
    expect(log).toEqual(["worker_call_failed SQLite3Error"]);
  });

  it("drops a search that still waits when a newer one of its caller arrives", async () => {
    const { db } = await openRemoteDatabase();
    const typed = ["a", "ab", "abc"].map((query) => db.search.searchGlobal(query, { limit: 30 }));
    const otherCaller = db.search.searchGlobal("x", { limit: 5 });
    const outcomes = await Promise.allSettled([...typed, otherCaller]);
    // "ab" still waits when "abc" arrives and gives way to it, while "a" is completed. The search
    // with another limit belongs to another caller and displaces nothing.
    expect(outcomes.map(({ status }) => status)).toEqual(["fulfilled", "rejected", "fulfilled", "fulfilled"]);
  });

  it("fails waiting and later calls once the worker has stopped", async () => {
    const { db, caller } = await openRemoteDatabase();
    // Not awaited here, so that the call is still pending when the worker ends.
    const waiting = db.conversationList.listConversations();
    caller.end(new Error("stopped"));
    await expect(waiting).rejects.toThrow("stopped");
    await expect(db.conversationList.listConversations()).rejects.toThrow("stopped");
  });
});
