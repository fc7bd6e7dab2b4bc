import type { TextRange } from "@/domain";
import type { Mention, Message, PlanFeatures } from "@/repositories/client";

export interface ChosenMention extends Pick<Mention, "targetMessageId" | "label"> {
  /** What stood in front of it when it was chosen; null once "Undo" has led back to before that. */
  textBefore: string | null;
}

type Named = Pick<Mention, "label"> & Partial<Pick<ChosenMention, "textBefore">>;

/**
 * Finds the chosen mentions in order, passing over stored ones but those that were taken out before. Those whose words
 * are gone are left out: a place belongs to the longest name that stands there, or "@Week 1" would take the words of
 * "@Week 12".
 */
export function locateMentions<Chosen extends Named>(
  text: string,
  chosen: readonly Chosen[],
  stored: readonly Pick<Mention, "start" | "label">[] = [],
): Map<Chosen, TextRange> {
  const found = new Map<Chosen, TextRange>();
  let end = 0;
  function isTaken(at: number, { label: { length }, textBefore = null }: Named): boolean {
    const stands = ({ label }: Named) => text.startsWith(`@${label}`, at);
    const left = textBefore === null ? null : locateMentions(textBefore, stored);
    return (
      stored.some(
        (other) =>
          other.start === at &&
          stands(other) &&
          (other.label.length > length || (other.label.length === length && left?.has(other) !== false)),
      ) || chosen.some((other) => other.label.length > length && stands(other))
    );
  }
  for (const mention of chosen) {
    const { label } = mention;
    const words = `@${label}`;
    let start = text.indexOf(words, end);
    while (start !== -1 && isTaken(start, mention)) start = text.indexOf(words, start + 1);
    if (start === -1) continue;
    end = start + words.length;
    found.set(mention, { start, end });
  }
  return found;
}

/**
 * The chosen mentions with one that now follows this text. Those whose words are gone come last: "Undo" may bring them
 * back, but they must not take the words of one that replaced them.
 */
export function withMention<Chosen extends Pick<Mention, "label">>(
  chosen: readonly Chosen[],
  added: Chosen,
  textBefore: string,
): Chosen[] {
  const standing = locateMentions(textBefore, chosen);
  return [...standing.keys(), added, ...chosen.filter((mention) => !standing.has(mention))];
}

/** The mention after a change of the text. */
export function afterChange<Chosen extends ChosenMention>(mention: Chosen, text: string): Chosen {
  const { textBefore, label } = mention;
  const isUndone =
    textBefore !== null && text.startsWith(textBefore) && !text.startsWith(`@${label}`, textBefore.length);
  return isUndone ? { ...mention, textBefore: null } : mention;
}

/** Adds the mentions to a message that was just sent or edited. A failure leaves them plain text. */
export async function saveChosenMentions(
  plan: Pick<PlanFeatures, "saveMentions" | "mentionsOf">,
  { id, text }: Pick<Message, "id" | "text">,
  chosen: readonly ChosenMention[],
  edited: boolean,
): Promise<void> {
  try {
    const mentions = locateMentions(text ?? "", chosen, edited ? await plan.mentionsOf(id) : []);
    if (mentions.size === 0) return;
    await plan.saveMentions(
      id,
      [...mentions].map(([{ targetMessageId, label }, range]) => ({ ...range, targetMessageId, label })),
    );
  } catch {
    // The message itself is safe.
  }
}
