import type { IsCurrent } from "@/lib/generation";
import { isOutOfRoom } from "@/platform/storage/fullDisk";
import { noteRefusedFile } from "@/platform/storage/roomLeft";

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
  /** Of a large photo, for the tray: it was begun while the photo was being copied. */
  trayPicture?: Promise<Blob | null>;
}

export interface StaleOutcome {
  status: "stale";
  /** What was stored all the same. Only once it is registered will it be collected. */
  abandoned?: ImportCandidate;
}

/** How the import of one file ends. */
export type ImportOutcome =
  StoredOutcome | StaleOutcome | { status: "error"; code: ImportErrorCode; diskFull?: true };

/** What a picker has answered, or why it couldn't. Nothing was chosen when the person has left it. */
export type Choice<Chosen> = readonly Chosen[] | ImportErrorCode;

/** A way into the notebook for files of one kind. */
export interface ImportAdapter<Chosen> {
  /** Clears up after imports that were cut short. Rejects when the store can't be recovered. */
  recover(): Promise<{ candidates: ImportCandidate[]; interrupted: boolean }>;
  /** Never rejects. When nobody wants the file any more, it ends as soon as it can. */
  importFile(chosen: Chosen, isWanted: IsCurrent): Promise<ImportOutcome>;
}

export class LocalImportFailure extends Error {
  override name = "LocalImportFailure";
  readonly code: ImportErrorCode;
  constructor(code: ImportErrorCode, options?: ErrorOptions) {
    super(code, options);
    this.code = code;
  }
}

export const STALE: StaleOutcome = { status: "stale" };

export const refused = (code: ImportErrorCode): ImportOutcome => ({ status: "error", code });

export const isStored = (outcome: ImportOutcome): outcome is StoredOutcome => "candidate" in outcome;

/** How an import ends whose store has failed. */
export function outcomeOfFailure(error: unknown, isCurrent: IsCurrent): ImportOutcome {
  if (!isCurrent()) return STALE;
  if (isOutOfRoom(error)) {
    noteRefusedFile();
    return { status: "error", code: "copy_failed", diskFull: true };
  }
  return refused(error instanceof LocalImportFailure ? error.code : "copy_failed");
}
