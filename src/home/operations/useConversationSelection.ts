/*
 * Holds which conversations are ticked while the home is in selection mode. Null means the mode is
 * off, an empty set that it is on with nothing ticked, and the back handler is active only in the
 * mode.
 */
import { useState } from "react";
import { useBackHandler } from "@/design/useBackHandler";
import { useLatestCallback } from "@/lib/useLatestCallback";
import type { ConversationRowVM } from "@/repositories/client";

/** Selection mode: every new `request` starts it empty, and only visible rows stay selected. */
export function useConversationSelection(
  rows: readonly ConversationRowVM[],
  request: number,
  active: boolean,
) {
  const [selectedIds, setSelectedIds] = useState<ReadonlySet<string> | null>(null);
  const [lastRequest, setLastRequest] = useState(request);
  // Follows the rows, since the set keeps the order of ticking.
  const inListOrder = selectedIds ? rows.filter(({ id }) => selectedIds.has(id)).map(({ id }) => id) : [];

  // Set during render, so no stale selection is shown; storing the request at once keeps this from
  // repeating.
  if (request !== lastRequest) {
    setLastRequest(request);
    setSelectedIds(new Set());
  } else if (selectedIds && inListOrder.length < selectedIds.size) {
    setSelectedIds(new Set(inListOrder));
  }

  const end = () => setSelectedIds(null);
  useBackHandler(active && selectedIds !== null, end);

  const toggle = useLatestCallback((id: string) =>
    setSelectedIds((before) => {
      // A copy, since React skips an update that returns the same set. Outside the mode null stays
      // null.
      const after = before && new Set(before);
      if (!after?.delete(id)) after?.add(id);
      return after;
    }),
  );

  /** Ends the selection with its last one. */
  const deselect = useLatestCallback((ids: readonly string[]) =>
    setSelectedIds((before) => {
      const rest = [...(before ?? [])].filter((id) => !ids.includes(id));
      return rest.length > 0 ? new Set(rest) : null;
    }),
  );

  return { selectedIds, inListOrder, toggle, deselect, end };
}
