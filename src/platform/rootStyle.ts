/** The thinnest line that the display draws, in CSS pixels. */
export function hairlineWidth(): number {
  const ratio = Math.max(1, globalThis.devicePixelRatio ?? 1);
  // Rounded up, because a browser drops a box that is thinner than one device pixel.
  return Math.ceil(1000 / ratio) / 1000;
}

/** Sets custom properties on `<html>`, from where the app and every layer beside it inherit them. */
export function setRootProperties(properties: Record<`--${string}`, string>): void {
  const { style } = document.documentElement;
  for (const [name, value] of Object.entries(properties)) style.setProperty(name, value);
}
