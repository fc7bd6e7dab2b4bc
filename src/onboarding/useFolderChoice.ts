import { useState } from "react";
import { writeStorageMode } from "@/shell/firstLaunch/preferences";
import { isFolderConnected } from "@/storage/folderCopy/folderState";
import { type Notice, saveProblemOf } from "@/storage/folderCopy/messages";
import { holdsCopy, storageView } from "@/storage/folderCopy/storageView";
import { useStorageController } from "@/storage/folderCopy/useStorageController";
import { useAppLanguage } from "@/strings/useAppLanguage";

/** The storage controller for screens without a status line: one notice shows everything, a failed first save too. */
export function useFolderChoice() {
  const language = useAppLanguage();
  const controller = useStorageController();
  const [hasChosen, setHasChosen] = useState(false);
  const { view, activity, message, busy } = controller;

  function notice(): Notice | null {
    if (activity === "saving") return { text: language.strings.storageSaving, failed: false };
    const problem = hasChosen && !busy ? saveProblemOf(view, language) : null;
    return message ?? (problem === null ? null : { text: problem, failed: true });
  }

  return {
    ...controller,
    notice: notice(),
    /** Answers whether a folder now holds a copy. */
    async choose(): Promise<boolean> {
      if (busy) return false;
      setHasChosen(true);
      await controller.choose();
      return holdsCopy(storageView.getSnapshot());
    },
    /** Putting the question off doesn't switch a connected copy off. */
    decideLater(): void {
      if (!isFolderConnected()) writeStorageMode("undecided");
    },
  };
}
