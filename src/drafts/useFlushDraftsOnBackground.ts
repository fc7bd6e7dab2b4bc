import { useEffect } from "react";
import { appState, onWindowBlur } from "@/platform/appState";
import type { ComposerDraftStore } from "./store";

/** Writes every draft when the page is hidden, left or frozen, and when its window loses the focus. */
export function useFlushDraftsOnBackground(store: Pick<ComposerDraftStore, "flushAll"> | null): void {
  useEffect(() => {
    if (!store) return;
    const flush = () => void store.flushAll();
    const stopOnBlur = onWindowBlur(flush);
    const stopOnState = appState.subscribe(() => {
      if (appState.getSnapshot() !== "active") flush();
    });
    return () => {
      stopOnBlur();
      stopOnState();
    };
  }, [store]);
}
