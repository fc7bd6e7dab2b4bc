import { askForFreshTap } from "@/media/share/freshTap";
import { saveFile, savingNeedsFreshTap } from "@/platform/share";
import { currentAppLanguage } from "@/strings/language";
import { folderCopyTexts } from "@/strings/web/folderCopy";
import type { StorageMessage } from "./messages";

/** Hands a written copy over, and answers what became of it. Whether a download arrives, no browser tells. */
export async function handOverZip(file: File, isWhole: boolean): Promise<StorageMessage> {
  const text = folderCopyTexts(currentAppLanguage().tag).zipReady;
  if (savingNeedsFreshTap(file) && !(await askForFreshTap({ topic: "zip-copy", text }, file)))
    return "zipNotTaken";
  const outcome = await saveFile(file);
  if (outcome === "dismissed") return "zipNotTaken";
  if (outcome === "shared") return isWhole ? "zipTaken" : "zipTakenPartial";
  if (outcome === "downloaded") return isWhole ? "zipStarted" : "zipStartedPartial";
  return "zipFailed";
}
