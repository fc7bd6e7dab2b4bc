import { diagnostics } from "@/diagnostics/diagnostics";
import { timelineBenchmarkDatabaseName, timelineBenchmarkEnabled } from "@/diagnostics/flags";
import { openComposerDraftStore } from "@/drafts/openDraftStore";
import {
  type ComposerDraftStore,
  type ComposerDraftStoreOptions,
  createComposerDraftStore,
} from "@/drafts/store";
import { askToKeepData } from "@/platform/appUpdate";
import { monotonicNow, runAfterInteractions } from "@/platform/idle";
import { DEFAULT_DATABASE_NAME, databaseDirectory } from "@/platform/storage/storageDirectories";
import { type DatabaseClient, DatabaseOpenError, openSqliteOrvellineDatabase } from "@/repositories/client";
import { setUnsentTextStore } from "./boot/unsentText";
import { exposeForDevelopment } from "./developmentHandle";
import { removeKeysOfErasedConversations } from "./erasedKeys";

export interface Notebook {
  db: DatabaseClient;
  composerDrafts: ComposerDraftStore;
}

let opening: Promise<Notebook> | null = null;

export function toDatabaseOpenError(error: unknown): DatabaseOpenError {
  return error instanceof DatabaseOpenError ? error : new DatabaseOpenError("bootstrap", error);
}

/**
 * A full disk makes browsers evict what they haven't promised to keep. They promise it to an installed app, but only
 * on request. Some ask the person about it, so it waits until there is something to keep.
 */
function keepDataOnceThereIsSome(db: DatabaseClient): void {
  let asked = false;
  const ask = () => {
    if (!asked) askToKeepData();
    asked = true;
    stop();
  };
  const stop = db.events.subscribe((event) => event.type === "message.created" && ask());
  runAfterInteractions(() =>
    db.activity.getFirstActivityAt().then(
      (at) => at !== null && ask(),
      () => {},
    ),
  );
}

async function open(): Promise<Notebook> {
  const name = timelineBenchmarkEnabled ? timelineBenchmarkDatabaseName : DEFAULT_DATABASE_NAME;
  const db = await openSqliteOrvellineDatabase(name, diagnostics, databaseDirectory(name));
  diagnostics.duration("app_bootstrap_ms", monotonicNow());
  exposeForDevelopment(db);
  const onError: ComposerDraftStoreOptions["onError"] = (phase, _conversationId, error) =>
    diagnostics.report(phase === "hydrate" ? "draft_hydrate_failed" : "draft_persist_failed", error);
  // The journal belongs to the notebook: replayed into the benchmark's file, its texts would be lost.
  const composerDrafts = timelineBenchmarkEnabled
    ? createComposerDraftStore({ ...db, onError })
    : await openComposerDraftStore(db, { onError });
  setUnsentTextStore(composerDrafts);
  keepDataOnceThereIsSome(db);
  removeKeysOfErasedConversations(db.events);
  return { db, composerDrafts };
}

/** The one database and draft store of this page. Only after a failure does a call open the file again. */
export function openNotebook(): Promise<Notebook> {
  opening ??= open().catch((error: unknown) => {
    opening = null;
    throw toDatabaseOpenError(error);
  });
  return opening;
}

/** For tests. */
export function resetNotebook(): void {
  opening = null;
}
