import { useEffect, useState } from "react";
import { createGeneration } from "@/lib/generation";
import { isStored, type MediaResolver } from "@/media/import/importOutcome";
import type { PanelProps } from "./toolsProps";

/**
 * Hands a panel's media to the intake and answers whether they were stored. The tools then close, unless the
 * panel has been left meanwhile. The intake reports every other outcome.
 */
export function usePanelImport({ active, onImport, onImported }: PanelProps) {
  const [visits] = useState(createGeneration);
  useEffect(() => visits.cancel, [visits, active]);

  return async (resolvers: readonly MediaResolver[]): Promise<boolean> => {
    const isCurrent = visits.current();
    const outcome = await onImport(resolvers);
    if (!outcome || !isStored(outcome)) return false;
    if (isCurrent()) onImported();
    return true;
  };
}
