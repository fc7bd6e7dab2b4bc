import { useState } from "react";
import { useLatestCallback } from "@/lib/useLatestCallback";
import { useStore } from "@/lib/useStore";
import { createExcerptFlow, type ExcerptInputs } from "./excerptFlow";

export type ExcerptActions = ReturnType<typeof useExcerptActions>;

/** One screen's selection of text with its commands, which keep their identity. */
export function useExcerptActions(inputs: ExcerptInputs) {
  const readInputs = useLatestCallback(() => inputs);
  const [flow] = useState(() => createExcerptFlow(readInputs));
  return { ...useStore(flow.state), ...flow.commands };
}
