import { useEffect, useState } from "react";
import { useDatabase } from "@/shell/DatabaseProvider";
import { readOnboardingDone } from "@/shell/firstLaunch/preferences";
import { isNotebookBlank } from "@/storage/folderCopy/restore";

/** Whether a copy could be restored now: also in a replay of the intro, as long as nothing is written. */
export function useBlankNotebook(): boolean {
  const db = useDatabase();
  const [blank, setBlank] = useState(!readOnboardingDone());
  useEffect(() => void isNotebookBlank(db).then(setBlank, () => {}), [db]);
  return blank;
}
