import type { IsCurrent } from "@/lib/generation";
import { withSystemImportLock } from "./importLock";
import {
  type ImportFile,
  type ImportOutcome,
  outcomeOfFailure,
  refused,
  STALE,
  type ValidationCode,
} from "./importOutcome";
import type { ImportStorage } from "./importStore";

export interface PickerResult<Item> {
  canceled: boolean;
  assets?: readonly Item[] | null;
}

/** What one import is run with. */
export interface ImportRun {
  storage: ImportStorage;
  isCurrent: IsCurrent;
  /** Called just before a file is copied. */
  onCopying?(): void;
}

/** Answers null when the store is ready for the import, else the outcome that ends it. */
export type Recovered = () => Promise<ImportOutcome | null>;

/**
 * Holds the import lock, and recovers the store beside the work, which waits for that before it copies.
 * Recovering first would take too long: a browser opens a chooser only for a moment after the tap.
 */
export function withRecoveringStore(
  { storage, isCurrent }: ImportRun,
  work: (recovered: Recovered) => Promise<ImportOutcome>,
): Promise<ImportOutcome> {
  return withSystemImportLock<ImportOutcome>({ status: "busy" }, () => {
    const failure = storage.recover().then(
      () => null,
      () => refused("recovery_failed"),
    );
    return work(async () => (await failure) ?? (isCurrent() ? null : STALE));
  });
}

/** Stores what a validation has answered. */
export async function importValidated(
  { storage, isCurrent, onCopying }: ImportRun,
  file: ImportFile | ValidationCode,
): Promise<ImportOutcome> {
  if (!isCurrent()) return STALE;
  if (typeof file === "string") return refused(file);
  onCopying?.();
  return storage.import(file, isCurrent).catch((error) => outcomeOfFailure(error, isCurrent));
}
