import type { ControlIconName } from "@/design/icons/NativeControlIcon";
import { type DividerStyle, INLINE_MARK_TYPES, type InlineMarkType } from "@/domain";
import type { StringKey } from "@/strings/table";

const BUTTONS: Record<InlineMarkType, { symbol: ControlIconName; glyph: string; label: StringKey }> = {
  bold: { symbol: "bold", glyph: "B", label: "formatBold" },
  italic: { symbol: "italic", glyph: "I", label: "formatItalic" },
  underline: { symbol: "underline", glyph: "U", label: "formatUnderline" },
  strike: { symbol: "strike", glyph: "S", label: "formatStrikethrough" },
  monospace: { symbol: "mono", glyph: "</>", label: "formatMonospace" },
  highlight: { symbol: "highlight", glyph: "A", label: "excerptMark" },
};

/** The styles on offer, in the order of the toolbar and of the panel. */
export const STYLE_BUTTONS = INLINE_MARK_TYPES.map((type) => ({ type, ...BUTTONS[type] }));

/** `name` is both the icon's role and the key of the label. */
export const DIVIDER_BUTTONS = [
  { kind: "dotted", name: "dividerDotted" },
  { kind: "solid", name: "dividerSolid" },
] as const satisfies { kind: DividerStyle; name: ControlIconName & StringKey }[];
