const HEX = /^#([\da-fA-F]{2})([\da-fA-F]{2})([\da-fA-F]{2})$/;
const FUNCTIONAL = /^rgba?\(\s*(\d+)\s*,\s*(\d+)\s*,\s*(\d+)\s*(?:,\s*[\d.]+\s*)?\)$/;

/** The three channels in decimal digits, or null for a text in neither form. */
function channelsOf(color: string): string[] | null {
  const hex = HEX.exec(color);
  if (hex) return hex.slice(1).map((pair) => String(Number.parseInt(pair, 16)));
  return FUNCTIONAL.exec(color)?.slice(1) ?? null;
}

/** The colour with this alpha in place of its own. */
export function withAlpha(color: string, alpha: number): string {
  const channels = channelsOf(color);
  if (channels) return `rgba(${channels.join(", ")}, ${alpha})`;
  return color.replace("rgb(", "rgba(").replace(")", `, ${alpha})`);
}

/** The colour without its alpha. */
export function opaqueColor(color: string): string {
  const channels = channelsOf(color);
  return channels ? `rgb(${channels.join(", ")})` : withAlpha(color, 1);
}

/** The channels as numbers; an unrecognised colour counts as black. */
export function rgbOf(color: string): [red: number, green: number, blue: number] {
  const [red = 0, green = 0, blue = 0] = channelsOf(color)?.map(Number) ?? [];
  return [red, green, blue];
}

/** The opaque colour at `amount` of the way from the first to the second. Nothing is clamped. */
export function mixOpaque(first: string, second: string, amount: number): string {
  const from = rgbOf(first);
  const to = rgbOf(second);
  const mix = (channel: 0 | 1 | 2) => Math.round(from[channel] + (to[channel] - from[channel]) * amount);
  return `rgb(${mix(0)}, ${mix(1)}, ${mix(2)})`;
}
