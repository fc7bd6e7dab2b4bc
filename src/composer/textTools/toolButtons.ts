import type { ControlIconName } from "@/design/icons/NativeControlIcon";
import type { DividerStyle, TextMarkType } from "@/domain";
import type { StringKey } from "@/strings/table";

/** The styles on offer, in the order of the toolbar and of the panel. */
export const STYLE_BUTTONS = [
  { type: "bold", symbol: "bold", glyph: "B", label: "formatBold" },
  { type: "italic", symbol: "italic", glyph: "I", label: "formatItalic" },
  { type: "underline", symbol: "underline", glyph: "U", label: "formatUnderline" },
  { type: "strike", symbol: "strike", glyph: "S", label: "formatStrikethrough" },
  { type: "monospace", symbol: "mono", glyph: "</>", label: "formatMonospace" },
  { type: "highlight", symbol: "highlight", glyph: "A", label: "excerptMark" },
] as const satisfies { type: TextMarkType; symbol: ControlIconName; glyph: string; label: StringKey }[];

/** `name` is both the icon's role and the key of the label. */
export const DIVIDER_BUTTONS = [
  { kind: "dotted", name: "dividerDotted" },
  { kind: "solid", name: "dividerSolid" },
] as const satisfies { kind: DividerStyle; name: ControlIconName & StringKey }[];
