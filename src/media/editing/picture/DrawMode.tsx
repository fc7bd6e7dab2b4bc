import { useRef, useState } from "react";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { css } from "@/design/css";
import { Pressable } from "@/design/Pressable";
import { DRAWING_COLORS } from "@/design/theme/penColors";
import { clamp } from "@/lib/clamp";
import type { Point } from "@/platform/measure";
import type { Size } from "@/platform/window";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { EditedImage, type ShownPicture } from "../EditedFrame";
import { EditorLayer, PictureArea } from "../EditorLayer";
import styles from "../editor.module.css";
import { CancelButton, DoneButton, Swatches } from "../editorButtons";
import type { ImageEdits } from "../imageEdits";
import { DRAWING_WIDTHS, drawnPath, type Stroke, type StrokePoint } from "../strokes";
import { type Drag, useDrag } from "../useDrag";

const MARGIN = { width: 32, height: 32 };

type Pen = Omit<Stroke, "points">;

interface CanvasProps {
  pen: Pen;
  size: Size;
  onStroke: (stroke: Stroke) => void;
}

/** The growing stroke is written straight to its path, so that React draws only when the finger lifts. */
function followPen(path: SVGPathElement, start: Point, { pen, size, onStroke }: CanvasProps): Drag {
  const points: StrokePoint[] = [];
  const stroke = { ...pen, points };
  const share = (place: number, length: number) => clamp(place / Math.max(1, length), 0, 1);
  function onMove(by: Point) {
    points.push([share(start.x + by.x, size.width), share(start.y + by.y, size.height)]);
    const { data, color, lineWidth } = drawnPath(stroke, size);
    path.setAttribute("d", data);
    path.setAttribute("stroke", color);
    path.setAttribute("stroke-width", String(lineWidth));
  }
  onMove({ x: 0, y: 0 });
  return {
    onMove,
    onEnd(released) {
      path.removeAttribute("d");
      if (released) onStroke(stroke);
    },
  };
}

function Canvas(props: CanvasProps) {
  const path = useRef<SVGPathElement>(null);
  const attach = useDrag((at) => path.current && followPen(path.current, at, props));
  return (
    <div ref={attach} className={styles.canvas} data-testid="media-editor-canvas">
      <svg aria-hidden="true" className={styles.strokes} {...props.size}>
        <path ref={path} />
      </svg>
    </div>
  );
}

interface DrawModeProps extends ShownPicture {
  edits: ImageEdits;
  initial: readonly Stroke[];
  onCancel: () => void;
  onApply: (strokes: readonly Stroke[]) => void;
}

/** Draws on the picture as its edits show it. Undo also takes away the strokes of earlier visits. */
export function DrawMode({ url, source, edits, initial, onCancel, onApply }: DrawModeProps) {
  const { strings } = useAppLanguage();
  const [strokes, setStrokes] = useState(initial);
  const [pen, setPen] = useState<Pen>({ color: DRAWING_COLORS[2], width: DRAWING_WIDTHS[1] });
  const add = (stroke: Stroke) => setStrokes((before) => [...before, stroke]);
  return (
    <EditorLayer label={strings.editorDraw} testID="media-editor-draw-mode" onBack={onCancel}>
      <div className={styles.bar}>
        <CancelButton testID="media-editor-draw-cancel" onPress={onCancel} />
        <div className={styles.row}>
          <NativeGlassButton
            symbol="undo"
            label={strings.editorUndo}
            disabled={strokes.length === 0}
            testID="media-editor-draw-undo"
            onPress={() => setStrokes(strokes.slice(0, -1))}
          />
          <DoneButton testID="media-editor-draw-apply" onPress={() => onApply(strokes)} />
        </div>
      </div>
      <PictureArea margin={MARGIN} testID="draw-stage">
        {(box) => (
          <EditedImage url={url} source={source} edits={edits} strokes={strokes} box={box}>
            {(size) => <Canvas pen={pen} size={size} onStroke={add} />}
          </EditedImage>
        )}
      </PictureArea>
      <div className={styles.row}>
        {DRAWING_WIDTHS.map((width, index) => (
          <Pressable
            key={width}
            label={`${strings.editorLineWidth} ${index + 1}`}
            aria-pressed={width === pen.width}
            className={styles.choice}
            testID={`media-editor-width-${width}`}
            onPress={() => setPen({ ...pen, width })}
          >
            <span
              className={styles.ring}
              style={css({ "--pen": pen.color, "--dot": `${8 + width * 600}px` })}
            />
          </Pressable>
        ))}
      </div>
      <Swatches
        chosen={pen.color}
        testID="media-editor-color"
        onChoose={(color) => setPen({ ...pen, color })}
      />
    </EditorLayer>
  );
}
