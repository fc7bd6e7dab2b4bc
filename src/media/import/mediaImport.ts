/*
 * Takes a photo or video from the moment it is chosen to a stored import. `select` asks the device
 * and answers either an error code or items that haven't been measured yet. `importFile` later
 * resolves one such item, validates it and has the store copy it, while the tray picture is drawn
 * at the same time. The address that resolving opened is released once the import has settled,
 * whichever way it ended.
 */
import type { IsCurrent } from "@/lib/generation";
import { readFile } from "@/platform/files/pageFiles";
import { isOutOfRoom } from "@/platform/storage/fullDisk";
import { drawTrayPicture } from "../files/thumbnails";
import {
  type Choice,
  type ImportAdapter,
  type ImportErrorCode,
  type ImportFile,
  type ImportOutcome,
  isStored,
  LocalImportFailure,
  type MediaResolver,
  outcomeOfFailure,
  type PickedMedia,
  refused,
  STALE,
} from "./importOutcome";
import type { ImportStorage } from "./importStore";
import { validateMedia } from "./mediaValidation";
import { kindOf } from "./registerImport";

export type MediaSource = "photos" | "camera";

/** A photo or video that has a name already, and is measured when its turn comes. */
export interface ChosenMedia {
  name: string;
  resolve: MediaResolver;
  /** Called in the same moment in which it comes into the tray. */
  onArrival?(): void;
}

export interface MediaImportDependencies {
  available(source: MediaSource): boolean;
  cameraPermission(): Promise<{ granted: boolean; canAskAgain: boolean }>;
  pick(source: MediaSource, several: boolean): Promise<readonly ChosenMedia[]>;
  /**
   * The adapter hands on `recover` as a bare function, so an implementation mustn't rely on `this`
   * in it.
   */
  storage: ImportStorage;
}

/**
 * Codes that a picker may throw. An error with another code, or with none, ends as
 * "provider_unavailable".
 */
const PICKER_CODES = new Map<unknown, ImportErrorCode>([
  ["E_MISSING_PERMISSION", "permission_denied"],
  ["ERR_MISSING_CAMERA_PERMISSION", "permission_denied"],
  ["E_UNAVAILABLE", "unavailable"],
  ["ERR_UNAVAILABLE", "unavailable"],
]);

/** A large photo's picture for `showInTray`, drawn while the photo is stored. */
export async function beginTrayPicture(file: ImportFile): Promise<Blob | null> {
  const { width = 0, height = 0 } = file.metadata ?? {};
  const content = await readFile(file.uri);
  return content && drawTrayPicture(content, { kind: kindOf(file), width, height }).catch(() => null);
}

const isVideo = ({ type, mimeType }: PickedMedia) => type === "video" || mimeType?.startsWith("video/");

const photoOnly = ({ name, resolve }: ChosenMedia): ChosenMedia => ({
  name,
  async resolve() {
    const picked = await resolve();
    if (!isVideo(picked)) return picked;
    // `importFile` never receives the item when this throws, so its own release wouldn't run and
    // the address would stay held.
    picked.release?.();
    throw new LocalImportFailure("unsupported_type");
  },
});

export interface MediaImportAdapter extends ImportAdapter<ChosenMedia> {
  /** Call it inside the tap. */
  select(source: MediaSource, several: boolean): Promise<Choice<ChosenMedia>>;
}

/** Brings photos and videos into the store. Every way in which that can end is an outcome. */
export function createMediaImportAdapter(device: MediaImportDependencies): MediaImportAdapter {
  const { storage } = device;

  async function importPicked(picked: PickedMedia, isWanted: IsCurrent): Promise<ImportOutcome> {
    const file = validateMedia(picked);
    if (typeof file === "string") return refused(file);
    if (!isWanted()) return STALE;
    // Not awaited: the copy starts at once, and a stored outcome carries the promise along.
    const trayPicture = beginTrayPicture(file);
    const outcome = await storage.import(file, isWanted);
    return isStored(outcome) ? { ...outcome, trayPicture } : outcome;
  }

  return {
    async select(source, several) {
      if (!device.available(source)) return "unavailable";
      try {
        // The `await` keeps a rejection inside the `try`; returning the bare promise would let it
        // escape the mapping below.
        if (source === "photos") return await device.pick(source, several);
        const { granted, canAskAgain } = await device.cameraPermission();
        if (!granted) return canAskAgain ? "permission_denied" : "permission_blocked";
        return (await device.pick(source, several)).map(photoOnly);
      } catch (error) {
        return PICKER_CODES.get((error as { code?: unknown } | null)?.code) ?? "provider_unavailable";
      }
    },

    async importFile({ resolve }, isWanted) {
      let picked: PickedMedia;
      try {
        picked = await resolve();
      } catch (error) {
        // A full disk can show up while the item is being resolved, and then takes the same path
        // as a failure of the store.
        if (isOutOfRoom(error)) return outcomeOfFailure(error, isWanted);
        return refused(error instanceof LocalImportFailure ? error.code : "provider_unavailable");
      }
      // The release comes last because the store reads the file through its address.
      return importPicked(picked, isWanted)
        .catch((error) => outcomeOfFailure(error, isWanted))
        .finally(() => picked.release?.());
    },

    recover: storage.recover,
  };
}
