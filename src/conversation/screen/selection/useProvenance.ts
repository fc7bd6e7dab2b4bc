import { useState } from "react";
import { createStore } from "@/lib/store";
import type { MergeHighlight } from "../../cell/contexts";

export interface ProvenanceRequest {
  destinationMessageId: string;
  emphasizedSourceId?: string;
}

/** The combined message whose originals are shown, and the one of them that is lit up in it. */
export function useProvenance(initial: ProvenanceRequest | undefined) {
  const [shown, setShown] = useState(initial ?? null);
  const [highlight, setHighlight] = useState<MergeHighlight | null>(null);
  const [lifted] = useState(() => createStore<string | null>(null));

  function open(destinationMessageId: string, emphasizedSourceId?: string) {
    setShown({ destinationMessageId, emphasizedSourceId });
    setHighlight(null);
  }

  function close() {
    setShown(null);
    setHighlight(null);
  }

  return { shown, highlight, lifted, open, close, setHighlight };
}
