import { diagnostics } from "@/diagnostics/diagnostics";
import { askForFreshTap, dropOffer, takeOffer } from "@/media/share/freshTap";
import { fileSystem } from "@/platform/files/pageFiles";
import { saveFile, savingNeedsFreshTap } from "@/platform/share";
import { systemTimers } from "@/platform/timers";
import { currentAppLanguage } from "@/strings/language";
import { folderCopyTexts } from "@/strings/web/folderCopy";
import { folderState } from "./folderState";
import type { StorageMessage } from "./messages";
import { removeOldZips, ZIP_LIFE_MS, ZIPS } from "./zipFiles";

const OFFER = "zip-copy";

/** Removes the zips that nobody reads any more, and the younger ones as soon as they are old enough. */
export function sweepZips(): void {
  const sweep = () =>
    void removeOldZips(fileSystem).catch((error) => diagnostics.report("cache_clear_failed", error));
  sweep();
  systemTimers.after(ZIP_LIFE_MS, sweep);
}

async function handOver(file: File, isWhole: boolean): Promise<StorageMessage> {
  const text = folderCopyTexts(currentAppLanguage().tag).zipReady;
  if (savingNeedsFreshTap(file) && !(await askForFreshTap({ topic: OFFER, text }, file)))
    return "zipNotTaken";
  const outcome = await saveFile(file);
  if (outcome === "dismissed") return "zipNotTaken";
  if (outcome === "failed") return "zipFailed";
  folderState.setLastZip(file.lastModified);
  if (outcome === "shared") return isWhole ? "zipTaken" : "zipTakenPartial";
  return isWhole ? "zipStarted" : "zipStartedPartial";
}

/** Hands a written copy over, and answers what became of it. No browser reports whether a download arrives. */
export const handOverZip = (file: File, isWhole: boolean): Promise<StorageMessage> =>
  fileSystem.withLock(ZIPS, () => handOver(file, isWhole)).finally(sweepZips);

/** Hands over the copy that waits for a press, if one does. Call it inside the press. */
export const takeWaitingZip = () => takeOffer(OFFER);

/** Lets that copy go unsaved. Answers whether one waited. */
export const dropWaitingZip = () => dropOffer(OFFER);
