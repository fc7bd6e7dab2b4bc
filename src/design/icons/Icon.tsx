/*
 * Looks up a few everyday roles in a table and has `MaterialSymbol` draw the glyph found there, so
 * callers ask for `send` and not for the arrow that now stands for it.
 */
import { DEFAULT_ICON_SIZE, type GlyphProps, MaterialSymbol } from "./MaterialSymbol";
import type { SymbolName } from "./symbolPaths";

const EVERYDAY_SYMBOLS = {
  send: "arrow_upward",
  check: "check",
  close: "close",
  back: "arrow_back",
  search: "search",
  pin: "keep",
  plus: "add",
  archive: "archive",
  more: "more_horiz",
} satisfies Record<string, SymbolName>;

export type IconName = keyof typeof EVERYDAY_SYMBOLS;

/** One of the nine everyday glyphs. */
export function Icon({ name, color, size = DEFAULT_ICON_SIZE }: GlyphProps<IconName>) {
  return <MaterialSymbol name={EVERYDAY_SYMBOLS[name]} color={color} size={size} />;
}
