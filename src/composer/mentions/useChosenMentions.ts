import { useState } from "react";
import type { Message } from "@/repositories/client";
import { useOptionalDatabase } from "@/shell/DatabaseProvider";
import { type ChosenMention, saveChosenMentions } from "./chosenMentions";

export interface ChosenMentions {
  labels: readonly string[];
  add(mention: ChosenMention): void;
  /** Stores with the message those that were chosen when this record was made, and forgets them. */
  carryInto(message: Pick<Message, "id" | "text">): void;
}

/** The mentions picked for the text in the field. Those of an edit end with it; the draft's wait beneath. */
export function useChosenMentions(editingMessageId: string | null): ChosenMentions {
  const db = useOptionalDatabase();
  const [all, setAll] = useState<readonly (ChosenMention & { editOf: string | null })[]>([]);
  const living = all.filter(({ editOf }) => editOf === null || editOf === editingMessageId);
  if (living.length < all.length) setAll(living);
  const chosen = all.filter(({ editOf }) => editOf === editingMessageId);
  return {
    labels: chosen.map(({ label }) => label),
    add: (mention) => setAll((before) => [...before, { ...mention, editOf: editingMessageId }]),
    carryInto(message) {
      if (chosen.length === 0) return;
      setAll((before) => before.filter((mention) => !chosen.includes(mention)));
      if (db) void saveChosenMentions(db.plan, message, chosen, editingMessageId !== null);
    },
  };
}
