/** Text as a picture, in the device's own fonts: for what no font of ours holds. It works in a worker too. */

export interface TextLook {
  bold: boolean;
  italic: boolean;
  color: string;
  rightToLeft: boolean;
}

/** The room of a picture above and below its baseline and at each side of its text, in font sizes. */
export const TEXT_PICTURE = { above: 1.125, below: 0.375, beside: 0.125 };

const PIXELS = 64;

let ruler: OffscreenCanvas | undefined;

export const canDrawTextPictures = () => typeof OffscreenCanvas === "function";

function contextFor(canvas: OffscreenCanvas, look: TextLook): OffscreenCanvasRenderingContext2D {
  const context = canvas.getContext("2d", { willReadFrequently: true });
  if (!context) throw new Error("the browser gave no canvas");
  context.font = `${look.italic ? "italic " : ""}${look.bold ? "bold " : ""}${PIXELS}px sans-serif`;
  context.fillStyle = look.color;
  context.direction = look.rightToLeft ? "rtl" : "ltr";
  context.textAlign = "left";
  return context;
}

/** The width of the text, in font sizes. */
export function measureTextPicture(text: string, look: TextLook): number {
  ruler ??= new OffscreenCanvas(1, 1);
  return contextFor(ruler, look).measureText(text).width / PIXELS;
}

/** The bytes of a transparent PNG. */
export async function drawTextPicture(text: string, look: TextLook): Promise<Uint8Array> {
  const { above, below, beside } = TEXT_PICTURE;
  const width = Math.ceil((measureTextPicture(text, look) + 2 * beside) * PIXELS);
  const canvas = new OffscreenCanvas(width, (above + below) * PIXELS);
  contextFor(canvas, look).fillText(text, beside * PIXELS, above * PIXELS);
  return new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer());
}
