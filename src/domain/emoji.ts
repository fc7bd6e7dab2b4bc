const PICTOGRAPH = String.raw`[\u{1F000}-\u{1FAFF}\u2600-\u27BF\u2B05-\u2B07\u2190-\u21AA\u231A-\u23FF\u25AA-\u25FE\u2934\u2935\u2B1B\u2B1C\u2B50\u2B55\u00A9\u00AE\u203C\u2049\u2122\u2139\u24C2\u3030\u303D\u3297\u3299]`;
const FLAG = String.raw`\p{Regional_Indicator}{2}`;
const KEYCAP = String.raw`[0-9#*]\uFE0F?\u20E3`;
const SEQUEL = String.raw`\uFE0F|\p{Emoji_Modifier}|[\u{E0020}-\u{E007F}]|\u200D${PICTOGRAPH}`;
// Sticky, so that the search ends at the first thing that is no emoji.
const LEADING_EMOJI = new RegExp(
  String.raw`${FLAG}|${KEYCAP}|(?!\p{Regional_Indicator})${PICTOGRAPH}(?:${SEQUEL})*`,
  "guy",
);

/** How many emoji a text holds when, trimmed, it holds nothing else; otherwise null. */
export function emojiOnlyCount(text: string): number | null {
  const trimmed = text.trim();
  const emoji = trimmed.match(LEADING_EMOJI);
  return emoji?.join("") === trimmed ? emoji.length : null;
}

/** The count of a text of one to three emoji, which is drawn large; otherwise null. */
export function jumboEmojiCount(text: string): 1 | 2 | 3 | null {
  const count = emojiOnlyCount(text);
  return count === 1 || count === 2 || count === 3 ? count : null;
}
