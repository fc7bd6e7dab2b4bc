/**
 * A list of values bound as the first parameter: `id IN ${LIST}` with `toList(ids)`. The statement's text
 * is then the same for every length, so the driver prepares it once.
 */
export const LIST = "(SELECT value FROM json_each(?1))";

export function toList(values: readonly string[]): string {
  return JSON.stringify(values);
}
