/** A pen line with round ends. */
export interface DrawnPath {
  /** SVG path data. */
  data: string;
  color: string;
  lineWidth: number;
}

/** Centred lines of text, on a rounded plate when it has a colour for one. */
export interface DrawnLabel {
  text: string;
  color: string;
  plate: string | null;
  font: { size: number; weight: number; family: string };
  centerX: number;
  top: number;
  maxWidth: number;
}

/** Lengths are those of a surface of this size, which is stretched over whatever is drawn on. */
export interface Drawing {
  width: number;
  height: number;
  paths: readonly DrawnPath[];
  labels: readonly DrawnLabel[];
}

type Context = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

/** In font sizes. */
const LABEL = { line: 1.25, padX: 0.4, padY: 0.1, radius: 0.35 };

/** Breaks between words, and inside one that is too long for a line. */
function linesOf(text: string, fits: (line: string) => boolean): string[] {
  const pieces = text.split(/(?<=\s)/).flatMap((word) => (fits(word.trimEnd()) ? [word] : [...word]));
  const lines = [""];
  for (const piece of pieces) {
    const line = lines.pop() ?? "";
    lines.push(...(line === "" || fits((line + piece).trimEnd()) ? [line + piece] : [line, piece]));
  }
  return lines.map((line) => line.trim());
}

function paintLabel(context: Context, { text, color, plate, font, centerX, top, maxWidth }: DrawnLabel) {
  context.font = `${font.weight} ${font.size}px ${font.family}`;
  const [padX, padY] = plate ? [LABEL.padX * font.size, LABEL.padY * font.size] : [0, 0];
  const widthOf = (line: string) => context.measureText(line).width + 2 * padX;
  const lines = linesOf(text, (line) => widthOf(line) <= maxWidth);
  const lineHeight = LABEL.line * font.size;
  if (plate) {
    const width = Math.max(...lines.map(widthOf));
    const height = lines.length * lineHeight + 2 * padY;
    context.fillStyle = plate;
    context.beginPath();
    context.roundRect(centerX - width / 2, top, width, height, LABEL.radius * font.size);
    context.fill();
  }
  context.fillStyle = color;
  for (const [index, line] of lines.entries()) {
    context.fillText(line, centerX, top + padY + (index + 0.5) * lineHeight);
  }
}

/** Paints over the whole canvas: the paths in their order, then the labels. */
export function paintDrawing(context: Context, { width, height, paths, labels }: Drawing): void {
  context.setTransform(context.canvas.width / width, 0, 0, context.canvas.height / height, 0, 0);
  Object.assign(context, {
    lineCap: "round",
    lineJoin: "round",
    textAlign: "center",
    textBaseline: "middle",
  });
  for (const { data, color, lineWidth } of paths) {
    Object.assign(context, { strokeStyle: color, lineWidth });
    context.stroke(new Path2D(data));
  }
  for (const label of labels) paintLabel(context, label);
}

/** Shows the drawing alone, as sharp as the screen is. */
export function showDrawing(canvas: HTMLCanvasElement, drawing: Drawing): void {
  canvas.width = Math.round(drawing.width * devicePixelRatio);
  canvas.height = Math.round(drawing.height * devicePixelRatio);
  const context = canvas.getContext("2d");
  if (context) paintDrawing(context, drawing);
}
