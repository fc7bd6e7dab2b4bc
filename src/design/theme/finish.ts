import type { Theme } from "./theme";

export function elevationShadow(theme: Theme, level: "sheet" | "float" | "floating"): string {
  return level === "sheet" ? theme.elevation.sheet : theme.elevation.float;
}

/** The shadow of a raised surface. Both materials are opaque plates, so only the elevation counts. */
export function materialFinish(
  theme: Theme,
  _material: "glass" | "accent",
  { elevation }: { inset?: boolean; elevation?: "float" | "sheet" } = {},
): { boxShadow?: string } {
  const boxShadow = elevation && elevationShadow(theme, elevation);
  return boxShadow ? { boxShadow } : {};
}

/** The sunken look of text fields. */
export function insetFieldStyle({ colors }: Theme) {
  return { backgroundColor: colors.fieldFill, boxShadow: colors.fieldInset };
}

/** A hairline along one edge. */
export function etchedBorder({ stroke, colors }: Theme, edge?: "top" | "bottom") {
  return edge === "top"
    ? { borderTopWidth: stroke.hairline, borderTopColor: colors.separator }
    : { borderBottomWidth: stroke.hairline, borderBottomColor: colors.separator };
}
