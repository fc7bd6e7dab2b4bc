import { useEffect, useState } from "react";
import { createGeneration } from "@/lib/generation";
import { useDatabase } from "@/shell/DatabaseProvider";
import { subscribeIntroReplay } from "@/shell/firstLaunch/preferences";
import { useRouter } from "@/shell/navigation/navigation";
import { firstLaunchIsOver, replayIntro, routeStart } from "./startUpRouting";

/** Decides where a start belongs. False while it may be elsewhere: no home should flash before the intro. */
export function useStartUpRouting(): boolean {
  const db = useDatabase();
  const router = useRouter();
  const [stays, setStays] = useState(firstLaunchIsOver);

  useEffect(() => {
    const runs = createGeneration();
    const isCurrent = runs.next();
    void routeStart(db.conversationList, router, isCurrent).then((home) => isCurrent() && setStays(home));
    return runs.cancel;
  }, [db, router]);

  useEffect(() => subscribeIntroReplay(() => replayIntro(router)), [router]);

  return stays;
}
