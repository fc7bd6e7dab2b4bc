const LEAST_HEADER = 56;

/** How far from the top of the screen a passing notice stands: under the header, or where one would be. */
export function feedbackTop(safeTop: number, headerInset: number | undefined, gap: number): number {
  const header = headerInset !== undefined && Number.isFinite(headerInset) ? headerInset : 0;
  return Math.max(safeTop + LEAST_HEADER, header) + gap;
}
