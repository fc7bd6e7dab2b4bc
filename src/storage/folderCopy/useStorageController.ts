import { useEffect, useState } from "react";
import { useSlow } from "@/design/useSlow";
import { useStore } from "@/lib/useStore";
import { askWhetherKept } from "@/platform/erasableTab";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { openFolder } from "./folderAccess";
import { noticeOf } from "./messages";
import { savingToFolder } from "./save";
import { createStorageController } from "./storageController";
import { storageView } from "./storageView";

export type StorageController = ReturnType<typeof useStorageController>;

/**
 * The folder copy for one screen: the view is shared by all, the activity and the message are its own.
 * A screen that stays mounted passes a new `visit` whenever it comes into view.
 */
export function useStorageController(visit = 0) {
  const db = useDatabase();
  const language = useAppLanguage();
  const [{ state, review, ...operations }] = useState(() => createStorageController(db));
  const { activity, message } = useStore(state);
  const view = useStore(storageView);
  const savesSlowly = useSlow(useStore(savingToFolder));
  // Only a try tells whether the folder can be reached.
  useEffect(() => void openFolder(), [visit]);
  useEffect(() => void askWhetherKept(), [visit]);
  useEffect(() => void review(), [visit, review]);
  return {
    ...operations,
    view,
    activity,
    busy: activity !== null,
    /** Also while a save runs that this screen didn't begin. */
    saving: activity === "saving" || (view.hasFolder && savesSlowly),
    message: message && noticeOf(message, view, language),
  };
}
