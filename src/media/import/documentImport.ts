import type { IsCurrent } from "@/lib/generation";
import { type PickedDocument, validateDocument } from "./documentValidation";
import { withSystemImportRecovery } from "./importLock";
import { type ImportOutcome, refused, STALE } from "./importOutcome";
import type { ImportStorage } from "./importStore";
import { importValidated, type PickerResult, withRecoveringStore } from "./pickerImport";

export interface DocumentImportDependencies {
  available(): boolean;
  /** An item's `release` is called once the import has no more need of its address. */
  pick(): Promise<PickerResult<PickedDocument & { release?(): void }>>;
  storage: ImportStorage;
}

/** Brings one picked document into the store. Every way in which that can end is an outcome. */
export function createDocumentImportAdapter({ available, pick, storage }: DocumentImportDependencies) {
  return {
    /** Call it inside the tap. */
    async select(isCurrent: IsCurrent, onCopying?: () => void): Promise<ImportOutcome> {
      if (!isCurrent()) return STALE;
      if (!available()) return refused("unavailable");
      const run = { storage, isCurrent, onCopying };
      return withRecoveringStore(run, async (recovered) => {
        const result = await pick().catch(() => null);
        const item = result?.assets?.length === 1 ? result.assets[0] : null;
        try {
          if (!isCurrent()) return STALE;
          if (!result) return refused("provider_unavailable");
          if (result.canceled) return { status: "canceled" };
          return (await recovered()) ?? (await importValidated(run, validateDocument(item)));
        } finally {
          item?.release?.();
        }
      });
    },

    /** Rejects when the store can't be recovered. */
    recover: () => withSystemImportRecovery(storage.recover),
  };
}
