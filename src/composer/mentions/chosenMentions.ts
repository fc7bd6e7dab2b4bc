import type { Mention, Message, PlanFeatures } from "@/repositories/client";

export type ChosenMention = Pick<Mention, "targetMessageId" | "label">;

/** The text with the name after its last at sign replaced by the label; null without an at sign. */
export function completeMention(text: string, label: string): string | null {
  const at = text.lastIndexOf("@");
  return at === -1 ? null : `${text.slice(0, at)}@${label} `;
}

/** Finds the chosen mentions in order, passing over stored ones. Those whose words are gone are dropped. */
export function locateMentions(
  text: string,
  chosen: readonly ChosenMention[],
  stored: readonly Pick<Mention, "start">[] = [],
): Mention[] {
  const found: Mention[] = [];
  for (const { targetMessageId, label } of chosen) {
    const words = `@${label}`;
    let start = text.indexOf(words, found.at(-1)?.end ?? 0);
    while (stored.some((mention) => mention.start === start)) start = text.indexOf(words, start + 1);
    if (start !== -1) found.push({ start, end: start + words.length, targetMessageId, label });
  }
  return found;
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
    if (mentions.length === 0) return;
    await plan.saveMentions(id, mentions);
  } catch {
    // The message itself is safe.
  }
}
