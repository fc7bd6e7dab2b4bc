import { useState } from "react";
import type { Message } from "@/repositories/client";
import { useOptionalDatabase } from "@/shell/DatabaseProvider";
import { afterChange, type ChosenMention, saveChosenMentions, withMention } from "./chosenMentions";

export interface ChosenMentions {
  labels: readonly string[];
  /** The text before it ends at its at sign. */
  add(mention: ChosenMention & { textBefore: string }): void;
  /** Stores with the message those that were chosen when this record was made, and forgets them. */
  carryInto(message: Pick<Message, "id" | "text">): void;
}

/** The mentions picked for the text in the field. Those of an edit end with it; the draft's wait beneath. */
export function useChosenMentions(editingMessageId: string | null, text: string): ChosenMentions {
  const db = useOptionalDatabase();
  const [all, setAll] = useState<readonly (ChosenMention & { editOf: string | null })[]>([]);
  const isOfText = ({ editOf }: { editOf: string | null }) => editOf === editingMessageId;
  const living = all
    .filter((mention) => mention.editOf === null || isOfText(mention))
    .map((mention) => (isOfText(mention) ? afterChange(mention, text) : mention));
  if (living.length < all.length || living.some((mention, index) => mention !== all[index])) setAll(living);
  const chosen = all.filter(isOfText);
  return {
    labels: chosen.map(({ label }) => label),
    add: (mention) =>
      setAll((before) => [
        ...before.filter((other) => !isOfText(other)),
        ...withMention(before.filter(isOfText), { ...mention, editOf: editingMessageId }, mention.textBefore),
      ]),
    carryInto(message) {
      if (chosen.length === 0) return;
      setAll((before) => before.filter((mention) => !chosen.includes(mention)));
      if (db) void saveChosenMentions(db.plan, message, chosen, editingMessageId !== null);
    },
  };
}
