const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === "object" && value !== null;

/** Whether two pieces of plain data hold the same; a function equals only itself. */
export function plainEqual(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (!isRecord(a) || !isRecord(b) || Array.isArray(a) !== Array.isArray(b)) return false;
  const keys = Object.keys(a);
  return keys.length === Object.keys(b).length && keys.every((key) => plainEqual(a[key], b[key]));
}

/** The next list, in which every unchanged item is still the previous object, so that its view isn't redrawn. */
export function reuseEqualById<Item extends { id: string }>(
  previous: readonly Item[],
  next: readonly Item[],
): Item[] {
  const known = new Map(previous.map((item) => [item.id, item]));
  return next.map((item) => {
    const earlier = known.get(item.id);
    return earlier && plainEqual(earlier, item) ? earlier : item;
  });
}
