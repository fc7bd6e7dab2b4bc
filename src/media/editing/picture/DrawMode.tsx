/*
 * Collects strokes over the edited picture and hands the list back when done is pressed. The
 * canvas adds a stroke each time the pen is lifted, undo takes the last one off, and the picture
 * is shown with the current list. Colour and width form a separate pen value, which the buttons
 * below the picture change and the canvas uses for the next stroke.
 */
import { useState } from "react";
import { leaveEdits } from "@/design/alerts/leaveEdits";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { css } from "@/design/css";
import { Pressable } from "@/design/Pressable";
import { DRAWING_COLORS } from "@/design/theme/penColors";
import { plainEqual } from "@/lib/plainEqual";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { EditedImage, type ShownPicture } from "../EditedFrame";
import { EditorLayer, PictureArea } from "../EditorLayer";
import styles from "../editor.module.css";
import { CancelButton, DoneButton, Swatches } from "../editorButtons";
import type { ImageEdits } from "../imageEdits";
import { DRAWING_WIDTHS, type Stroke } from "../strokes";
import { DrawingCanvas, type Pen } from "./DrawingCanvas";

/**
 * Taken off the area before the picture is fitted: an area 390 wide leaves a box 358 wide.
 */
const MARGIN = { width: 32, height: 32 };

interface DrawModeProps extends ShownPicture {
  edits: ImageEdits;
  /**
   * Strokes already on the picture, placed as `edits` shows it.
   */
  initial: readonly Stroke[];
  onCancel: () => void;
  /**
   * Gets the full list, earlier strokes included, and not just the new ones.
   */
  onApply: (strokes: readonly Stroke[]) => void;
}

/** Draws on the picture as its edits show it. Undo also takes away the strokes of earlier visits. */
export function DrawMode({ url, source, edits, initial, onCancel, onApply }: DrawModeProps) {
  const { strings } = useAppLanguage();
  const [strokes, setStrokes] = useState(initial);
  // Taken from the same lists as the buttons, so that one colour and one width show as pressed
  // from the start.
  const [pen, setPen] = useState<Pen>({ color: DRAWING_COLORS[2], width: DRAWING_WIDTHS[1] });
  // Appends to the newest list rather than to this render's. The canvas holds on to the callback
  // from when the pen went down, and an older list would lose strokes added since.
  const add = (stroke: Stroke) => setStrokes((before) => [...before, stroke]);
  // Undo makes a new array, so the lists can't be compared by identity: a stroke drawn and then
  // undone should leave nothing to discard.
  const leave = () => leaveEdits(!plainEqual(strokes, initial), onCancel, strings.discardEditsBody);
  return (
    <EditorLayer label={strings.editorDraw} testID="media-editor-draw-mode" onBack={leave}>
      <div className={styles.bar}>
        <CancelButton testID="media-editor-draw-cancel" onPress={leave} />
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
            {(size) => <DrawingCanvas pen={pen} size={size} onStroke={add} />}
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
