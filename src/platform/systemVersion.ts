/** The operating system and its version, as far as the browser names them; "" where it doesn't. */
export function systemVersion(): string {
  return /\(([^)]*)\)/.exec(globalThis.navigator?.userAgent ?? "")?.[1] ?? "";
}
