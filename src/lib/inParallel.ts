/** Each call to a real folder mostly waits: eight at a time are four times as quick. */
const LANES = 8;

/** Answers in the order of the items. After a failure nothing more is begun, and all that runs is awaited. */
export async function inParallel<Item, Result>(
  items: readonly Item[],
  work: (item: Item) => Promise<Result>,
  lanes = LANES,
): Promise<Result[]> {
  const results: Result[] = [];
  const errors: unknown[] = [];
  let next = 0;
  async function lane() {
    while (errors.length === 0 && next < items.length) {
      const place = next++;
      try {
        results[place] = await work(items[place] as Item);
      } catch (error) {
        errors.push(error);
      }
    }
  }
  await Promise.all(Array.from({ length: lanes }, lane));
  if (errors.length > 0) throw errors[0];
  return results;
}
