interface PagedMessages {
  /** The first or last message in view, on the side to which one goes. */
  edge: number;
  /** The height in view. */
  page: number;
  /** How far down the list must scroll, at least, to show the message whole, or the top of a longer one. Null if there is none. */
  wayTo(index: number): number | null;
}

const PAGE_KEYS: Record<string, 1 | -1> = { PageUp: -1, PageDown: 1 };

export const pageStep = (key: string): 1 | -1 | undefined => PAGE_KEYS[key];

/**
 * The message to which Page Up (-1) or Page Down (1) leads: the farthest by which nothing is skipped. Without `way` it is
 * in view, or longer than a page; then the browser scrolls on, through all of it.
 */
export function pageTarget(step: 1 | -1, { edge, page, wayTo }: PagedMessages) {
  const isWithinPage = (way: number | null) => way !== null && step * way <= page;
  let index = edge;
  while (isWithinPage(wayTo(index + step))) index += step;
  const way = wayTo(index) ?? 0;
  return { index, way: step * way > 0 && isWithinPage(way) ? way : undefined };
}
