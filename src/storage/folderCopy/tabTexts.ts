import type { ErasableTab } from "@/platform/erasableTab";
import { fillTemplate, joinSentences } from "@/strings/template";
import { erasableTabTexts } from "@/strings/web/erasableTab";

/** What is said in a tab whose notes the browser may erase, at each place that says it. */
export function tabTexts(tab: ErasableTab, tag: string) {
  const { mayErase, toDock, toHomeScreen, writeInApp, appKeeps, nowMoveOver } = erasableTabTexts(tag);
  const fill = (text: string) => fillTemplate(text, { place: tab === "macTab" ? toDock : toHomeScreen });
  return {
    banner: mayErase,
    beforeFirstNote: joinSentences(fill(writeInApp), mayErase),
    inStorage: joinSentences(mayErase, fill(appKeeps)),
    afterZip: fill(nowMoveOver),
  };
}
