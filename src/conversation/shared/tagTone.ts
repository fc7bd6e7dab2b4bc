import type { ColorRole } from "@/design/theme/colorRoles";
import type { Theme } from "@/design/theme/theme";
import { isCustomColor, readableOnColor } from "@/domain";

/** A background and the colour of the text on it. */
export interface Tone {
  bg: string;
  fg: string;
}

/** The tone of a tag's or an avatar's colour; what is neither in the palette nor custom counts as "accent". */
export function tagTone({ colors, mode }: Theme, color: string): Tone {
  if (isCustomColor(color)) return { bg: color, fg: readableOnColor(color) };
  const tone = (bg: ColorRole, fg: ColorRole): Tone => ({ bg: colors[bg], fg: colors[fg] });
  const onTint = mode === "dark" ? "background" : "textOnAccent";
  switch (color) {
    case "marker":
      return tone("marker", "onMarker");
    case "ink":
      return tone("textPrimary", "background");
    case "graphite":
      return tone("textSecondary", "background");
    case "paper":
      return tone("tintPin", onTint);
    case "signal":
      return tone("tintMedia", onTint);
    case "inverse":
      return tone("tintAction", onTint);
    case "bubble":
      return tone("tintInfo", onTint);
    default:
      return tone("accent", onTint);
  }
}
