/*
 * Puts the questions that come before duplicating or trashing, and runs `onConfirm` only on a yes.
 * The caller does the work itself and passes it in.
 */
import { confirm } from "@/design/alerts/confirm";
import type { Rect } from "@/platform/window";
import { countText } from "@/strings/counts";
import type { StringTable } from "@/strings/table";
import type { CalloutControls } from "@/surfaces/callouts/useCallout";

interface Place {
  callout: CalloutControls | null;
  anchor: Rect | null;
}

/** Asks in a callout where there is a place for one, else in an alert. */
export function askToDuplicate(
  strings: StringTable,
  count: number,
  onConfirm: () => void,
  place?: Place,
): void {
  const title = countText(strings, "duplicateConversations", count);
  // Both are needed: an anchor may be null when nothing could be measured. The callout has a
  // single action, so any selection means yes.
  if (place?.callout && place.anchor) {
    const actions = [{ id: "duplicate", title: strings.duplicate }];
    place.callout.show({ anchor: place.anchor, title, compact: true, actions, onSelect: onConfirm });
    return;
  }
  confirm({ title, action: strings.duplicate }, onConfirm);
}

export function askToMoveToTrash(strings: StringTable, onConfirm: () => void): void {
  const { moveToTrashQuestion: title, trashNote: message, moveToTrash: action } = strings;
  confirm({ title, message, action, destructive: true }, onConfirm);
}
