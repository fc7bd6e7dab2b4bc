/** Fetches and decodes a picture ahead of its first drawing. A failure changes nothing. */
export function prefetchImage(uri: string): void {
  const image = new Image();
  image.src = uri;
  image.decode().catch(() => {});
}
