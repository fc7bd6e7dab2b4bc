const SIDE = 4;
/** Far from black, white and transparent, which a browser may also give back in place of a picture. */
const COLOR = [64, 128, 192, 255];
/** Some add a noise that no eye sees, and that is no reason to refuse a picture. */
const NOISE = 16;

/** Kept, because making one takes much longer than reading it. */
let probe: CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D | null = null;

function makeProbe() {
  const canvas =
    typeof OffscreenCanvas === "function"
      ? new OffscreenCanvas(SIDE, SIDE)
      : Object.assign(document.createElement("canvas"), { width: SIDE, height: SIDE });
  return canvas.getContext("2d", { willReadFrequently: true }) as OffscreenCanvasRenderingContext2D;
}

/**
 * Whether a canvas gives back what was drawn on it. A browser that hides its owner from websites may answer every
 * reading with random pixels, and report no error. The owner can allow a site to read them, and forbid it again, at any
 * time: so ask for each picture.
 */
export function readsDrawnPixels(): boolean {
  probe ??= makeProbe();
  probe.fillStyle = `rgb(${COLOR.slice(0, 3)})`;
  probe.fillRect(0, 0, SIDE, SIDE);
  const { data } = probe.getImageData(0, 0, SIDE, SIDE);
  return data.every((value, index) => Math.abs(value - (COLOR[index % 4] ?? 0)) <= NOISE);
}

/** Call it before drawing a picture that will be kept. */
export function requireDrawnPixels(): void {
  if (!readsDrawnPixels()) throw new Error("the browser gives back other pixels than were drawn");
}
