import type { Attributes } from "./markup";

const SMALLEST_SIZE = 64;
const USUAL_TOUCH_SIZE = 180;
const TOUCH_RELATION = /(^|\s)apple-touch-icon(-precomposed)?(\s|$)/i;
/** The height is optional so that a run of digits without one is passed in one step. */
const WIDTH_AND_HEIGHT = /(\d+)(?:\s*x\s*(\d+))?/gi;

interface Icon {
  href: string;
  size: number;
  svg: boolean;
}

/** The shorter side of the largest size that is named; 0 without one. */
function largestSize(sizes: string): number {
  if (/any/i.test(sizes)) return Number.POSITIVE_INFINITY;
  let largest = 0;
  for (const [, width, height] of sizes.matchAll(WIDTH_AND_HEIGHT)) {
    if (height) largest = Math.max(largest, Math.min(Number(width), Number(height)));
  }
  return largest;
}

function iconOf(link: Attributes): Icon | null {
  const href = link.href?.trim();
  if (!href) return null;
  const relations = link.rel ?? "";
  const touch = TOUCH_RELATION.test(relations);
  if (!touch && (!/(^|\s)icon(\s|$)/i.test(relations) || /\.ico([?#]|$)/i.test(href))) return null;
  const named = largestSize(link.sizes ?? "");
  if (!touch && named > 0 && named < SMALLEST_SIZE) return null;
  return {
    href,
    size: touch ? Math.max(named || USUAL_TOUCH_SIZE, SMALLEST_SIZE) : named,
    svg: /svg/i.test(link.type ?? "") || /\.svg([?#]|$)/i.test(href),
  };
}

/** The reference of the largest icon that a page's links name. An SVG is taken only when there is no other. */
export function iconReference(links: readonly Attributes[]): string | undefined {
  let best: Icon | undefined;
  for (const link of links) {
    const icon = iconOf(link);
    if (icon && (!best || (icon.svg === best.svg ? icon.size > best.size : best.svg))) best = icon;
  }
  return best?.href;
}
