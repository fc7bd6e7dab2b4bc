import { useEffect, useState } from "react";
import { createGeneration } from "@/lib/generation";
import type { ChosenMedia } from "@/media/import/mediaImport";
import type { PanelProps } from "./toolsProps";

/**
 * Hands over pictures that exist nowhere else, and answers whether all were stored. Only then do the tools close,
 * unless the panel has been left meanwhile.
 */
export function usePanelImport({ active, onImport, onImported }: PanelProps) {
  const [visits] = useState(createGeneration);
  useEffect(() => visits.cancel, [visits, active]);

  return async (media: readonly ChosenMedia[]): Promise<boolean> => {
    const isCurrent = visits.current();
    const stored = await onImport(media);
    if (stored && isCurrent()) onImported();
    return stored;
  };
}
