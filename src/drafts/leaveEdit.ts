import { leaveEdits } from "@/design/alerts/leaveEdits";
import type { ComposerSession } from "./types";

/** Leaves the edit of a message, and asks first where something was changed. One that is being saved goes on. */
export function leaveEdit(session: ComposerSession): void {
  if (!session.getSnapshot().sending) leaveEdits(session.isEditChanged(), session.cancelEdit);
}
