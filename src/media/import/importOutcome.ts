import type { IsCurrent } from "@/lib/generation";
import { isOutOfRoom } from "@/platform/storage/fullDisk";

export interface MediaMetadata {
  type: "image" | "video";
  width: number;
  height: number;
  /** In milliseconds. */
  duration?: number;
}

/** What an import store takes. */
export interface ImportFile {
  uri: string;
  name: string;
  mimeType: string;
  size?: number;
  metadata?: MediaMetadata;
}

/** A photo or video as a picker or a panel hands it over. An unknown size in pixels is 0 × 0. */
export interface PickedMedia {
  uri: string;
  fileName?: string | null;
  mimeType?: string | null;
  fileSize?: number;
  width: number;
  height: number;
  duration?: number | null;
  type?: "image" | "video" | null;
  /** Called once the import has no more need of the address. */
  release?(): void;
}

export type MediaResolver = () => Promise<PickedMedia>;

/** A stored file, ready to be registered as an asset. */
export interface ImportCandidate {
  kind: "local-media-import" | "local-document-import";
  id: string;
  displayName: string;
  mimeType: string;
  size: number;
  importedAt: number;
  metadata?: MediaMetadata;
  localUri: string;
  /** Only on a duplicate: gives up the earlier import and stores the file anew, under another id. */
  importAgain?(): Promise<ImportCandidate>;
}

export type ValidationCode = "invalid_file" | "too_large" | "unsupported_type";

export type ImportErrorCode =
  | ValidationCode
  | "unavailable"
  | "copy_failed"
  | "recovery_failed"
  | "provider_unavailable"
  | "permission_denied"
  | "permission_blocked";

export interface StoredOutcome {
  status: "ready" | "duplicate";
  candidate: ImportCandidate;
  /** All of a list, in order. */
  candidates?: ImportCandidate[];
  /** How many of the picked files found no room. */
  leftOut?: number;
}

export interface Abandoned {
  /** What was stored before the import ended otherwise. Only once it is registered will it be collected. */
  abandoned?: ImportCandidate[];
}

/** `fileName` names the one of several files that ended the import of all. */
export type ImportOutcome =
  | StoredOutcome
  | ({ status: "canceled" | "busy" | "stale" } & Abandoned)
  | ({ status: "error"; code: ImportErrorCode; diskFull?: true; fileName?: string } & Abandoned);

export class LocalImportFailure extends Error {
  override name = "LocalImportFailure";
  readonly code: ImportErrorCode;
  constructor(code: ImportErrorCode, options?: ErrorOptions) {
    super(code, options);
    this.code = code;
  }
}

export const STALE = { status: "stale" } as const;

export const refused = (code: ImportErrorCode): ImportOutcome => ({ status: "error", code });

export const isStored = (outcome: ImportOutcome): outcome is StoredOutcome => "candidate" in outcome;

/** All that an import has left in the store, however it ended. */
export const storedBy = (outcome: ImportOutcome): ImportCandidate[] =>
  isStored(outcome) ? (outcome.candidates ?? [outcome.candidate]) : (outcome.abandoned ?? []);

/** How an import ends whose store has failed. */
export function outcomeOfFailure(error: unknown, isCurrent: IsCurrent): ImportOutcome {
  if (!isCurrent()) return STALE;
  if (isOutOfRoom(error)) return { status: "error", code: "copy_failed", diskFull: true };
  return refused(error instanceof LocalImportFailure ? error.code : "copy_failed");
}
