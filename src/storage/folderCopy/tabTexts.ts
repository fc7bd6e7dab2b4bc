/*
 * Picks and joins the sentences for one kind of tab, in the language of `tag`. A window inside
 * another app is told to write elsewhere, with the address filled in; the other kinds are told how
 * to move the notes into an installed app.
 */
import { type ErasableTab, typedAddress } from "@/platform/erasableTab";
import { fillTemplate, joinSentences } from "@/strings/template";
import { erasableTabTexts } from "@/strings/web/erasableTab";

/** What is said in a tab whose notes may be lost, at each place that says it. */
export function tabTexts(tab: ErasableTab, tag: string) {
  const texts = erasableTabTexts(tag);
  const { mayErase, notInMenu } = texts;
  if (tab === "insideApp") {
    const writeElsewhere = fillTemplate(texts.writeElsewhere, { address: typedAddress() });
    return {
      banner: writeElsewhere,
      beforeFirstNote: writeElsewhere,
      inStorage: joinSentences(writeElsewhere, texts.takeAlong),
      afterZip: texts.restoreElsewhere,
    };
  }
  // Any kind but "insideApp" and "phoneTab" gets the wording for the dock. On a phone `notInMenu`
  // is added, elsewhere joinSentences gets `false` in its place.
  const isPhone = tab === "phoneTab";
  const fill = (text: string) => fillTemplate(text, { place: isPhone ? texts.toHomeScreen : texts.toDock });
  return {
    banner: mayErase,
    beforeFirstNote: joinSentences(fill(texts.writeInApp), isPhone && notInMenu, mayErase),
    inStorage: joinSentences(mayErase, fill(texts.appKeeps)),
    afterZip: joinSentences(fill(texts.nowMoveOver), isPhone && notInMenu),
  };
}
