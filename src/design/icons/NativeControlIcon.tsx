/*
 * Draws a control's glyph by its role: the table starts from the menu's icons and adds the
 * controls' own, and the component looks the role up and passes the glyph on to `MaterialSymbol`.
 * The spread has to stay first, because a later key replaces an earlier one of the same name.
 */
import { DEFAULT_ICON_SIZE, type GlyphProps, MaterialSymbol } from "./MaterialSymbol";
import { nativeMenuIcons } from "./menuIcons";
import type { SymbolName } from "./symbolPaths";

/** A control draws what the menu row of its role draws, but for these. */
const CONTROL_SYMBOLS = {
  ...nativeMenuIcons,
  unpin: "keep_fill",
  unfavorite: "star_fill",
  select: "check",
  dividerDotted: "more_horiz",
  dividerSolid: "remove",
  pause: "pause",
  rotate: "rotate_right",
  crop: "crop",
  mirror: "flip",
  undo: "undo",
  back10: "replay",
  forward10: "rotate_right",
  cut: "content_cut",
  copyText: "copy_text",
  paste: "content_paste",
  selectAll: "select_all_text",
  textFormat: "text_format",
  bold: "format_bold",
  italic: "format_italic",
  underline: "format_underlined",
  strike: "format_strikethrough",
  mono: "code",
  draw: "draw",
  caption: "caption",
  chevronBack: "chevron_left",
  soundOn: "volume_up",
  soundOff: "volume_off",
  chevronUp: "keyboard_arrow_up",
  chevronDown: "keyboard_arrow_down",
  lock: "lock",
  filePdf: "picture_as_pdf",
  pip: "picture_in_picture",
  highlight: "ink_highlighter",
  translate: "translate",
} satisfies Record<string, SymbolName>;

/**
 * Takes in the keys of `nativeMenuIcons` too, so a role of the menu needs no second entry here.
 */
export type ControlIconName = keyof typeof CONTROL_SYMBOLS;

/** The glyph of a control's role. */
export function NativeControlIcon({ name, color, size = DEFAULT_ICON_SIZE }: GlyphProps<ControlIconName>) {
  return <MaterialSymbol name={CONTROL_SYMBOLS[name]} color={color} size={size} />;
}
