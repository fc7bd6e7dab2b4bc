import { currentAppLanguage } from "@/strings/language";
import { confirm } from "./confirm";

/** For Back, which is easily pressed by mistake: asks before it drops what was written or drawn. */
export function leaveEdits(changed: boolean, leave: () => void, message?: string): void {
  const { strings } = currentAppLanguage();
  const [title, action] = [strings.discardEditsQuestion, strings.stageDiscard];
  if (changed) confirm({ title, message, action, destructive: true }, leave);
  else leave();
}
