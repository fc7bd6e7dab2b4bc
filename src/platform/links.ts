/** Opens an http or https address in a new tab that learns nothing of this one. Anything else is ignored. */
export function openWebAddress(address: string): void {
  try {
    const url = new URL(address);
    if (url.protocol === "http:" || url.protocol === "https:") {
      window.open(url.href, "_blank", "noopener,noreferrer");
    }
  } catch {
    // Not an address, or the browser refused: there is nothing to open.
  }
}
