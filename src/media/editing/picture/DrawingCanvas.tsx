/*
 * Turns pointer drags and key presses into strokes along one path. Both begin with `putDown`,
 * which takes a place in pixels and returns a drag; moves are offsets from that place, and the end
 * says whether the stroke is kept. A growing stroke lives outside React's state, in a single SVG
 * path that is cleared at the end. The keyboard's pen remembers its own place in fractions of the
 * picture.
 */
import { type KeyboardEvent, useRef, useState } from "react";
import { Text } from "@/design/Text";
import { clamp } from "@/lib/clamp";
import type { Point } from "@/platform/measure";
import type { Size } from "@/platform/window";
import { useWebTexts } from "@/strings/useAppLanguage";
import { penTexts } from "@/strings/web/editing";
import editorStyles from "../editor.module.css";
import { drawnPath, type Stroke, type StrokePoint } from "../strokes";
import { type Drag, onArrowKey, useDrag } from "../useDrag";
import styles from "./drawing.module.css";

/** In pixels. */
const KEY_STEP = 4;

export type Pen = Omit<Stroke, "points">;

interface DrawingCanvasProps {
  pen: Pen;
  size: Size;
  onStroke: (stroke: Stroke) => void;
}

/** The growing stroke is written straight to its path, so that React draws only when the pen is lifted. */
function followPen(path: SVGPathElement, start: Point, { pen, size, onStroke }: DrawingCanvasProps): Drag {
  // `stroke` holds this same array, so points pushed here show up in the drawn path and in the
  // stroke handed over.
  const points: StrokePoint[] = [];
  const stroke = { ...pen, points };
  // A drag past the edge runs along it, and the lower bound of 1 avoids a division by zero before
  // the picture has a size.
  const share = (place: number, length: number) => clamp(place / Math.max(1, length), 0, 1);
  function onMove(by: Point) {
    points.push([share(start.x + by.x, size.width), share(start.y + by.y, size.height)]);
    const { data, color, lineWidth } = drawnPath(stroke, size);
    path.setAttribute("d", data);
    path.setAttribute("stroke", color);
    path.setAttribute("stroke-width", String(lineWidth));
  }
  // Puts in the starting point at once, so that a tap without any move is already a stroke.
  onMove({ x: 0, y: 0 });
  return {
    onMove,
    onEnd(released) {
      path.removeAttribute("d");
      if (released) onStroke(stroke);
    },
  };
}

/** So many points up to `to`: over one long step the smoothing would cut the corners. */
function pointsUpTo(to: Point, from: Point, steps: number): Point[] {
  return Array.from({ length: steps }, (_, step) => {
    // The share of the way still to go: for four steps 0.75, 0.5, 0.25 and 0. The last point is
    // therefore `to` itself, and `from`, which the stroke already has, isn't repeated.
    const left = 1 - (step + 1) / steps;
    return { x: to.x + (from.x - to.x) * left, y: to.y + (from.y - to.y) * left };
  });
}

interface PenPointProps {
  size: Size;
  putDown: (at: Point) => Drag | null;
}

/** The keyboard's finger, seen only while it has the focus. Escape drops the stroke that it draws. */
function PenPoint({ size: { width, height }, putDown }: PenPointProps) {
  const texts = useWebTexts(penTexts);
  const [at, setAt] = useState<Point>({ x: 0.5, y: 0.5 });
  // `from` stays where the pen went down, because a drag counts its moves from there. Null means
  // that the pen is up.
  const [stroke, setStroke] = useState<{ from: Point; drag: Drag } | null>(null);
  const place = [at.x, at.y].map((share) => `${Math.round(share * 100)}%`).join(", ");

  // Harmless while the pen is up, so losing the focus can call it at any time.
  function lift(kept: boolean) {
    stroke?.drag.onEnd?.(kept);
    setStroke(null);
  }

  const move = onArrowKey((by) => {
    const to = {
      x: clamp(at.x + (by.x * KEY_STEP) / width, 0, 1),
      y: clamp(at.y + (by.y * KEY_STEP) / height, 0, 1),
    };
    // An arrow moves along one axis, so the sum is its number of units: ten units give ten points,
    // each 4 pixels from the last.
    for (const { x, y } of pointsUpTo(to, at, Math.abs(by.x + by.y))) {
      stroke?.drag.onMove({ x: (x - stroke.from.x) * width, y: (y - stroke.from.y) * height });
    }
    setAt(to);
  });

  function onKeyDown(event: KeyboardEvent) {
    move(event);
    const toggles = event.key === " " || event.key === "Enter";
    // Escape with the pen up passes through untouched, so that it can still leave the screen.
    if (!toggles && !(event.key === "Escape" && stroke)) return;
    event.preventDefault();
    // A key held down would otherwise put the pen down and lift it in turn. The default action is
    // prevented for the repeats too.
    if (event.repeat) return;
    // Space and Enter keep the stroke; Escape gets here with `toggles` false and drops it.
    if (stroke) return lift(toggles);
    const drag = putDown({ x: at.x * width, y: at.y * height });
    setStroke(drag && { from: at, drag });
  }

  return (
    <>
      <div
        role="slider"
        tabIndex={0}
        aria-label={texts.pen}
        aria-description={texts.hint}
        aria-valuenow={Math.round(at.x * 100)}
        aria-valuetext={stroke ? `${place}, ${texts.drawing}` : place}
        className={styles.pen}
        style={{ left: `${at.x * 100}%`, top: `${at.y * 100}%` }}
        data-down={stroke ? true : undefined}
        data-testid="media-editor-pen"
        onKeyDown={onKeyDown}
        onBlur={() => lift(true)}
      />
      <Text aria-hidden variant="footnote" color="textSecondary" align="center" className={styles.hint}>
        {texts.hint}
      </Text>
    </>
  );
}

/** Lies over the picture and takes strokes, by finger, mouse or keyboard. */
export function DrawingCanvas(props: DrawingCanvasProps) {
  const path = useRef<SVGPathElement>(null);
  // The drag keeps these props until it ends, so a stroke has one colour and width throughout.
  const putDown = (at: Point) => path.current && followPen(path.current, at, props);
  return (
    <div ref={useDrag(putDown)} className={editorStyles.canvas} data-testid="media-editor-canvas">
      <svg aria-hidden="true" className={editorStyles.strokes} {...props.size}>
        <path ref={path} />
      </svg>
      <PenPoint size={props.size} putDown={putDown} />
    </div>
  );
}
