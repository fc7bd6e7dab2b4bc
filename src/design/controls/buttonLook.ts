import type { ColorRole } from "../theme/colorRoles";
import type { Theme } from "../theme/theme";
import { type ControlAppearance, type ControlTone, isTinted, styledAppearance } from "../theme/tinted";

interface ButtonRequest {
  appearance: ControlAppearance;
  tone: ControlTone;
  titled: boolean;
  inPill: boolean;
}

function foregroundOf(theme: Theme, { appearance, tone, titled, inPill }: ButtonRequest): ColorRole {
  if (appearance === "inverted") return "accentFill";
  // Under the tinted style glass plates and pills are `accentFill` too, and no red is legible on that.
  const onAccent = appearance === "filled" || (isTinted(theme) && (inPill || appearance === "glass"));
  if (onAccent) return "textOnAccent";
  return tone === "danger" && (appearance === "plain" || titled) ? "danger" : "accent";
}

/** The appearance that a button gets under the theme, and the colour of its glyph or title. */
export function buttonLook(
  theme: Theme,
  request: ButtonRequest,
): { appearance: ControlAppearance; foreground: ColorRole } {
  const appearance = styledAppearance(theme, request.appearance, request.tone);
  return { appearance, foreground: foregroundOf(theme, { ...request, appearance }) };
}
