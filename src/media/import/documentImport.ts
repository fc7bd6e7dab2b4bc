import { type PickedDocument, validateDocument } from "./documentValidation";
import { type Choice, type ImportAdapter, outcomeOfFailure, refused } from "./importOutcome";
import type { ImportStorage } from "./importStore";

export interface ChosenDocument {
  name: string;
  /** Gives the file an address, which lasts until `release`. */
  hold(): PickedDocument & { release?(): void };
}

export interface DocumentImportDependencies {
  available(): boolean;
  pick(): Promise<readonly ChosenDocument[]>;
  storage: ImportStorage;
}

export interface DocumentImportAdapter extends ImportAdapter<ChosenDocument> {
  /** Call it inside the tap. */
  select(): Promise<Choice<ChosenDocument>>;
}

/** Brings picked documents into the store. Every way in which that can end is an outcome. */
export function createDocumentImportAdapter({
  available,
  pick,
  storage,
}: DocumentImportDependencies): DocumentImportAdapter {
  return {
    select: async () => (available() ? pick().catch(() => "provider_unavailable" as const) : "unavailable"),

    async importFile({ hold }, isWanted) {
      const held = hold();
      const file = validateDocument(held);
      const outcome =
        typeof file === "string"
          ? refused(file)
          : await storage.import(file, isWanted).catch((error) => outcomeOfFailure(error, isWanted));
      held.release?.();
      return outcome;
    },

    recover: storage.recover,
  };
}
