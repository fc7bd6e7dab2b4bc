import { createContext, type ReactNode, use, useEffect, useEffectEvent, useState } from "react";
import { stepTransition } from "@/diagnostics/transitionProbes";
import type { ComposerDraftStore } from "@/drafts/store";
import { useFlushDraftsOnBackground } from "@/drafts/useFlushDraftsOnBackground";
import { createGeneration } from "@/lib/generation";
import { runAfterInteractions } from "@/platform/idle";
import { systemTimers } from "@/platform/timers";
import type { DatabaseClient, DatabaseOpenError } from "@/repositories/client";
import { type AssetKeeping, freeFilesOnFullDisk, runStartUpMaintenance } from "./maintenance";
import { type Notebook, openNotebook } from "./openNotebook";

/**
 * A page that waits for its first rows counts as idle. Without this pause the scan of all assets would stand
 * before those rows in the database's queue, and the listing of their folders before them on the disk.
 */
const MAINTENANCE_AFTER_MS = 3000;

/** Tests provide it directly. */
export const NotebookContext = createContext<Notebook | null>(null);

type ProviderState =
  | { status: "loading" }
  | { status: "ready"; notebook: Notebook }
  | { status: "error"; error: DatabaseOpenError };

interface DatabaseProviderProps {
  children: ReactNode;
  renderError(error: DatabaseOpenError, retry: () => void): ReactNode;
  /** Asked for when the maintenance begins. */
  loadAssetKeeping(): Promise<AssetKeeping>;
  /** Comes before the children are built. */
  onOpen?(db: DatabaseClient): void;
}

/** Draws its children only once the database is open, and nothing while it opens. */
export function DatabaseProvider({ children, renderError, loadAssetKeeping, onOpen }: DatabaseProviderProps) {
  const [state, setState] = useState<ProviderState>({ status: "loading" });
  const loading = state.status === "loading";
  const opened = useEffectEvent((db: DatabaseClient) => {
    onOpen?.(db);
    freeFilesOnFullDisk(db, loadAssetKeeping);
    // Without its code the maintenance waits for the next start.
    const maintain = () =>
      loadAssetKeeping().then(
        (keeping) => runStartUpMaintenance(db, keeping),
        () => {},
      );
    systemTimers.after(MAINTENANCE_AFTER_MS, () => runAfterInteractions(maintain));
  });

  useEffect(() => {
    if (!loading) return;
    const run = createGeneration();
    const isCurrent = run.next();
    openNotebook().then(
      (notebook) => {
        opened(notebook.db);
        if (!isCurrent()) return;
        stepTransition("database_ready", "cold_start");
        setState({ status: "ready", notebook });
      },
      (error: DatabaseOpenError) => isCurrent() && setState({ status: "error", error }),
    );
    return run.cancel;
  }, [loading]);

  useFlushDraftsOnBackground(state.status === "ready" ? state.notebook.composerDrafts : null);

  if (state.status === "loading") return null;
  if (state.status === "error") return renderError(state.error, () => setState({ status: "loading" }));
  return <NotebookContext value={state.notebook}>{children}</NotebookContext>;
}

export function useOptionalDatabase(): DatabaseClient | null {
  return use(NotebookContext)?.db ?? null;
}

export function useOptionalComposerDraftStore(): ComposerDraftStore | null {
  return use(NotebookContext)?.composerDrafts ?? null;
}

export function useDatabase(): DatabaseClient {
  const db = useOptionalDatabase();
  if (!db) throw new Error("useDatabase must be used inside <DatabaseProvider>");
  return db;
}

export function useComposerDraftStore(): ComposerDraftStore {
  const drafts = useOptionalComposerDraftStore();
  if (!drafts) throw new Error("useComposerDraftStore must be used inside <DatabaseProvider>");
  return drafts;
}
