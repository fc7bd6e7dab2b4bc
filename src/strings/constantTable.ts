/** A frozen copy without a prototype, so that a name such as "constructor" finds no text in it. */
export function constantTable<T extends object>(texts: T): Readonly<T> {
  return Object.freeze(Object.setPrototypeOf({ ...texts }, null));
}
