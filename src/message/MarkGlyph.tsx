import { MaterialSymbol } from "@/design/icons/MaterialSymbol";

interface MarkGlyphProps {
  kind: "favorite" | "pin";
  /** The colour of the surrounding text when absent. */
  color?: string;
  size?: number;
}

/** The small star or pin by which every view shows a message's marks. */
export function MarkGlyph({ kind, color, size = 12 }: MarkGlyphProps) {
  const name = kind === "favorite" ? "star_fill" : "keep_fill";
  return <MaterialSymbol name={name} color={color} size={size * 1.1} />;
}
