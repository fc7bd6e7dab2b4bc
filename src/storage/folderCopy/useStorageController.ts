import { useEffect, useState } from "react";
import { useStore } from "@/lib/useStore";
import { useDatabase } from "@/shell/DatabaseProvider";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { openFolder } from "./folderAccess";
import { noticeOf } from "./messages";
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
  const [{ state, ...operations }] = useState(() => createStorageController(db));
  const { activity, message } = useStore(state);
  const view = useStore(storageView);
  // Only a try tells whether the folder can be reached.
  useEffect(() => void openFolder(), [visit]);
  return {
    ...operations,
    view,
    activity,
    busy: activity !== null,
    message: message && noticeOf(message, view, language),
  };
}
