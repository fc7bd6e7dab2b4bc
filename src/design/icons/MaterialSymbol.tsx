import { MATERIAL_SYMBOL_PATHS, type SymbolName } from "./symbolPaths";

export const DEFAULT_ICON_SIZE = 20;

export interface GlyphProps<Name> {
  name: Name;
  /** Any CSS colour; the colour of the surrounding text when absent. */
  color?: string;
  size?: number;
}

const STYLE = { flex: "none", pointerEvents: "none" } as const;

/** One glyph in a square of its size, hidden from screen readers: the control around it carries the label. */
export function MaterialSymbol({ name, color = "currentColor", size = 24 }: GlyphProps<SymbolName>) {
  return (
    <svg aria-hidden="true" data-symbol={name} width={size} height={size} viewBox="0 0 256 256" style={STYLE}>
      <path d={MATERIAL_SYMBOL_PATHS[name]} fill={color} />
    </svg>
  );
}
