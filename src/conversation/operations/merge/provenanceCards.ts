import type { MergeProvenance, MessageWithRelation } from "@/repositories/client";
import { mergedSourceRange } from "../../cell/mergedText";

export interface ProvenanceCard {
  messageId: string;
  /** Its place among the sources, from 0. */
  index: number;
  /** Null when it is unavailable. */
  message: MessageWithRelation | null;
  /** Its text no longer stands in the combined one. */
  removed: boolean;
}

export function sourceTexts({ sources }: MergeProvenance): string[] {
  return sources.map(({ message }) => message?.text ?? "");
}

/** The sources that still stand in the combined text, then the others; without that text none counts as removed. */
export function provenanceCards(
  provenance: MergeProvenance,
  combinedText: string | undefined,
): ProvenanceCard[] {
  const texts = sourceTexts(provenance);
  const cards = provenance.sources.map(({ messageId, message }, index) => ({
    messageId,
    index,
    message,
    // Attachments alone have no text to look for, and stay in the combination whatever is written.
    removed:
      combinedText !== undefined && texts[index] !== "" && !mergedSourceRange(combinedText, texts, index),
  }));
  const stands = ({ message, removed }: ProvenanceCard) => message !== null && !removed;
  return [...cards.filter(stands), ...cards.filter((card) => !stands(card))];
}
