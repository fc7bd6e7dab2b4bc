import { currentAppLanguage } from "@/strings/language";
import { confirm } from "./confirm";

/**
 * For whatever leaves an editor: Back, its own button, a press beside it. Where something was changed, it asks first.
 * Call it only while nothing is being saved.
 */
export function leaveEdits(changed: boolean, leave: () => void, message?: string): void {
  const { strings } = currentAppLanguage();
  const [title, action] = [strings.discardEditsQuestion, strings.stageDiscard];
  if (changed) confirm({ title, message, action, destructive: true }, leave);
  else leave();
}
