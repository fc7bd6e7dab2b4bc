import { askForFreshTap, dropOffer, takeOffer } from "@/media/share/freshTap";
import { saveFile, savingNeedsFreshTap } from "@/platform/share";
import { currentAppLanguage } from "@/strings/language";
import { folderCopyTexts } from "@/strings/web/folderCopy";
import type { StorageMessage } from "./messages";

const OFFER = "zip-copy";

/** Hands a written copy over, and answers what became of it. No browser reports whether a download arrives. */
export async function handOverZip(file: File, isWhole: boolean): Promise<StorageMessage> {
  const text = folderCopyTexts(currentAppLanguage().tag).zipReady;
  if (savingNeedsFreshTap(file) && !(await askForFreshTap({ topic: OFFER, text }, file)))
    return "zipNotTaken";
  const outcome = await saveFile(file);
  if (outcome === "dismissed") return "zipNotTaken";
  if (outcome === "shared") return isWhole ? "zipTaken" : "zipTakenPartial";
  if (outcome === "downloaded") return isWhole ? "zipStarted" : "zipStartedPartial";
  return "zipFailed";
}

/** Hands over the copy that waits for a press, if one does. Call it inside the press. */
export const takeWaitingZip = () => takeOffer(OFFER);

/** Lets that copy go unsaved. Answers whether one waited. */
export const dropWaitingZip = () => dropOffer(OFFER);
