import { useEffect, useRef, useState } from "react";
import { createGeneration, type IsCurrent } from "@/lib/generation";
import type { ChosenMedia } from "@/media/import/mediaImport";
import type { PanelProps } from "./toolsProps";

/**
 * Hands over pictures that exist nowhere else, and answers whether all were stored. Only then do the tools close,
 * unless the panel has been left meanwhile, or before the picture was taken.
 */
export function usePanelImport({ active, onImport, onImported }: PanelProps) {
  const [visits] = useState(createGeneration);
  const isHere = useRef<IsCurrent>(() => false);
  useEffect(() => {
    if (active) isHere.current = visits.next();
    return visits.cancel;
  }, [visits, active]);

  return async (media: readonly ChosenMedia[]): Promise<boolean> => {
    const isStillHere = isHere.current;
    const stored = await onImport(media);
    if (stored && isStillHere()) onImported();
    return stored;
  };
}
