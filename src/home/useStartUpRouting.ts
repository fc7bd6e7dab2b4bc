import { useEffect, useState } from "react";
import { createGeneration } from "@/lib/generation";
import { useDatabase } from "@/shell/DatabaseProvider";
import { subscribeIntroReplay } from "@/shell/firstLaunch/preferences";
import { useNavigation, useRouter } from "@/shell/navigation/navigation";
import {
  finishIntroSheet,
  firstLaunchIsOver,
  replayIntro,
  routeStart,
  type StartView,
} from "./startUpRouting";

/** Decides where a start belongs. Nothing is shown while it may be elsewhere: no home should flash before the intro. */
export function useStartUpRouting() {
  const db = useDatabase();
  const router = useRouter();
  const [shown, setShown] = useState<StartView>(() => (firstLaunchIsOver() ? "home" : "nothing"));

  useEffect(() => {
    const runs = createGeneration();
    const isCurrent = runs.next();
    void routeStart(db.conversationList, router, isCurrent).then((view) => isCurrent() && setShown(view));
    return runs.cancel;
  }, [db, router]);

  // It is asked for on other screens too.
  const { router: appRouter } = useNavigation();
  useEffect(() => subscribeIntroReplay(() => replayIntro(appRouter)), [appRouter]);

  function closeSheet() {
    finishIntroSheet();
    setShown("home");
  }
  return { shown, closeSheet };
}
