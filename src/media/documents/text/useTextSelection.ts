import { type RefObject, useEffect, useState } from "react";
import type { TextRange } from "@/domain";
import { listen, together } from "@/lib/listen";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { meantRange, readSelection } from "./selectedText";

const TEXT_FIELD = "input, textarea, [contenteditable]";

/**
 * Copies the selected part of the text itself, because only some of its rows are drawn in the box. Returns the
 * rows in which the selection ends: they must stay drawn.
 */
export function useTextSelection(
  box: RefObject<HTMLElement | null>,
  text: string,
  blocks: readonly TextRange[],
  onCopied: (range: TextRange) => void,
): readonly number[] {
  const reportCopy = useLatestCallback(onCopied);
  const [rows, setRows] = useState<readonly number[]>([]);
  useEffect(() => {
    if (!box.current) return;
    const element = box.current;
    let chosen: TextRange | null = null;
    let meant: TextRange | null = null;

    function follow(): void {
      const selection = readSelection(element, blocks);
      const { start, end } = selection?.chosen ?? {};
      // Reported again without a change, "Select all" would be taken for a finger's work.
      if (selection && start === chosen?.start && end === chosen?.end) return;
      meant = selection && meantRange(selection, chosen, text.length);
      chosen = selection?.chosen ?? null;
      const ends = selection?.rows ?? [];
      setRows((held) => (held.join() === ends.join() ? held : ends));
    }
    function copy(event: ClipboardEvent): void {
      if (!meant || (event.target as Partial<Element>).closest?.(TEXT_FIELD)) return;
      event.clipboardData?.setData("text/plain", text.slice(meant.start, meant.end));
      event.preventDefault();
      reportCopy(meant);
    }
    const { ownerDocument } = element;
    return together(listen(ownerDocument, "selectionchange", follow), listen(ownerDocument, "copy", copy));
  }, [box, text, blocks, reportCopy]);
  return rows;
}
