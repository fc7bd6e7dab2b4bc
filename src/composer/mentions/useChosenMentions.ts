import { useState } from "react";
import type { Message } from "@/repositories/client";
import { useOptionalDatabase } from "@/shell/DatabaseProvider";
import { type ChosenMention, saveChosenMentions, withMention } from "./chosenMentions";

export interface ChosenMentions {
  labels: readonly string[];
  /** The second is the text up to its at sign. */
  add(mention: ChosenMention, textBefore: string): void;
  /** Stores with the message those that were chosen when this record was made, and forgets them. */
  carryInto(message: Pick<Message, "id" | "text">): void;
}

/** The mentions picked for the text in the field. Those of an edit end with it; the draft's wait beneath. */
export function useChosenMentions(editingMessageId: string | null): ChosenMentions {
  const db = useOptionalDatabase();
  const [all, setAll] = useState<readonly (ChosenMention & { editOf: string | null })[]>([]);
  const living = all.filter(({ editOf }) => editOf === null || editOf === editingMessageId);
  if (living.length < all.length) setAll(living);
  const isOfText = ({ editOf }: { editOf: string | null }) => editOf === editingMessageId;
  const chosen = all.filter(isOfText);
  return {
    labels: chosen.map(({ label }) => label),
    add: (mention, textBefore) =>
      setAll((before) => [
        ...before.filter((other) => !isOfText(other)),
        ...withMention(before.filter(isOfText), { ...mention, editOf: editingMessageId }, textBefore),
      ]),
    carryInto(message) {
      if (chosen.length === 0) return;
      setAll((before) => before.filter((mention) => !chosen.includes(mention)));
      if (db) void saveChosenMentions(db.plan, message, chosen, editingMessageId !== null);
    },
  };
}
