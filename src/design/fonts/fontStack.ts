const EMOJI = '"Apple Color Emoji", "Segoe UI Emoji", "Noto Color Emoji"';

// Named families stand before `system-ui`, which on some desktops is a wide face made for menus.
export const SYSTEM_FONT_STACK = `-apple-system, BlinkMacSystemFont, "Segoe UI", Inter, Roboto, system-ui, sans-serif, ${EMOJI}`;

export const MONOSPACE_FONT_STACK = `ui-monospace, "SF Mono", Menlo, Consolas, "Roboto Mono", "DejaVu Sans Mono", monospace, ${EMOJI}`;

/** In quotes, these would name a family that doesn't exist. */
const GENERIC_FAMILIES = new Set(["sans-serif", "serif", "monospace", "cursive"]);

/** The nearest kin of families that only some phones have. */
const SUBSTITUTES = new Map([
  [
    "sans-serif-condensed",
    '"Roboto Condensed", "Avenir Next Condensed", "Arial Narrow", "Liberation Sans Narrow"',
  ],
  ["casual", '"Chalkboard SE", "Comic Sans MS", "Comic Neue", cursive'],
]);

/** A family name as a CSS font list, in which the system font fills in for missing letters. */
export function fontStack(family: string | undefined): string {
  if (!family) return SYSTEM_FONT_STACK;
  if (family.includes(",") || family.startsWith("var(")) return family;
  const first = GENERIC_FAMILIES.has(family) ? family : `"${family}"`;
  return [first, SUBSTITUTES.get(family), SYSTEM_FONT_STACK].filter(Boolean).join(", ");
}
