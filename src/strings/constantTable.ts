/** A frozen copy without a prototype, so that a name such as "constructor" finds no text in it. */
export function constantTable<T extends Record<string, string>>(texts: T): Readonly<Record<keyof T, string>> {
  return Object.freeze(Object.setPrototypeOf({ ...texts }, null));
}
