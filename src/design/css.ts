import type { CSSProperties } from "react";
import { fontStack } from "./fonts/fontStack";

type TransformStep = Partial<
  Record<"scale" | "scaleX" | "scaleY" | "translateX" | "translateY" | "rotate", number | string>
>;

/** Style properties as rules compute them: lengths as numbers, transforms as a list, custom properties allowed. */
export type StyleFragment = Omit<CSSProperties, "transform"> & {
  transform?: string | readonly TransformStep[];
  [custom: `--${string}`]: string | number | undefined;
};

type Absent = false | null | undefined;

function transformText(steps: readonly TransformStep[]): string | undefined {
  const functions = steps
    .flatMap((step) => Object.entries(step))
    // Even a transform that changes nothing would trap the element's fixed children.
    .filter(([name, value]) => value !== (name.startsWith("scale") ? 1 : 0))
    .map(([name, value]) => {
      if (typeof value === "string" || name.startsWith("scale")) return `${name}(${value})`;
      return `${name}(${value}${name === "rotate" ? "deg" : "px"})`;
    });
  return functions.join(" ") || undefined;
}

/** A text length that grows with the system's font scale, up to the `--cap` in force. */
function scaledLength(length: number): string {
  return `calc(${length}px * min(var(--font-scale, 1), var(--cap, 99)) / var(--text-zoom, 1))`;
}

/**
 * Merges fragments, later ones winning, into an element's `style`. Font sizes and line heights given as
 * numbers are lengths that follow the font scale; React writes every other length in px itself.
 */
export function css(...fragments: (StyleFragment | CSSProperties | Absent)[]): CSSProperties {
  const { transform, ...merged }: StyleFragment = Object.assign({}, ...fragments);
  const style: CSSProperties = merged;
  const text = typeof transform === "object" ? transformText(transform) : transform;
  if (text) style.transform = text;
  if (typeof style.fontSize === "number") style.fontSize = scaledLength(style.fontSize);
  if (typeof style.lineHeight === "number") style.lineHeight = scaledLength(style.lineHeight);
  if (style.fontFamily) {
    style.fontFamily = fontStack(style.fontFamily);
    // The weight is in the family's name; an inherited one would embolden it a second time.
    style.fontWeight ??= "normal";
  }
  return style;
}

/** Joins class names, leaving out the absent ones. */
export function classes(...names: (string | Absent)[]): string {
  return names.filter(Boolean).join(" ");
}
