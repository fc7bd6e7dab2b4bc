/** Names of theme colours, in the order of the pickers' swatches. */
export const TAG_COLORS = [
  "accent",
  "marker",
  "ink",
  "graphite",
  "paper",
  "signal",
  "inverse",
  "bubble",
] as const;
export const CONVERSATION_AVATAR_COLORS = TAG_COLORS;

export type TagColor = (typeof TAG_COLORS)[number];
/** "#" and six lower-case hexadecimal digits. */
export type CustomColor = `#${string}`;
export type LabelColor = TagColor | CustomColor;
export type ConversationAvatarColor = LabelColor;

export function isCustomColor(value: unknown): value is CustomColor {
  return typeof value === "string" && /^#[0-9a-f]{6}$/.test(value);
}

export function isLabelColor(value: unknown): value is LabelColor {
  return (TAG_COLORS as readonly unknown[]).includes(value) || isCustomColor(value);
}

export const isConversationAvatarColor = isLabelColor;

/** Reads three or six typed hexadecimal digits, with or without "#", in any case. */
export function normalizeCustomColor(input: string): CustomColor | null {
  const digits = input.trim().replace(/^#/, "").toLowerCase();
  const color = `#${digits.length === 3 ? digits.replace(/./g, "$&$&") : digits}`;
  return isCustomColor(color) ? color : null;
}

/** Black or white, whichever reads better on a custom colour by its relative luminance (WCAG 2.0). */
export function readableOnColor(color: string): "#000000" | "#ffffff" {
  const linear = (position: number) => {
    const channel = Number.parseInt(color.slice(position, position + 2), 16) / 255;
    return channel <= 0.03928 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
  };
  return 0.2126 * linear(1) + 0.7152 * linear(3) + 0.0722 * linear(5) > 0.179 ? "#000000" : "#ffffff";
}
