/*
 * Keeps a working copy of the edits in two pieces of state, the turn and mirror in one and the
 * crop rectangle in the other, and joins them on each render. The first piece decides how the
 * picture and its strokes are shown; the second is drawn by the overlay, which reports drags back.
 * The caller hears of the edits only when the done button applies them. Cancelling and going back
 * share one way out, which depends on whether the joined edits differ from `initial`.
 */
import { useRef, useState } from "react";
import { leaveEdits } from "@/design/alerts/leaveEdits";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { Pressable } from "@/design/Pressable";
import { Text } from "@/design/Text";
import { plainEqual } from "@/lib/plainEqual";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { EditedImage, type ShownPicture } from "../EditedFrame";
import { EditorLayer, PictureArea } from "../EditorLayer";
import styles from "../editor.module.css";
import { CancelButton, DoneButton } from "../editorButtons";
import { FULL_CROP, type ImageEdits, isEdited, isFullCrop, NO_EDITS, rotatedBy } from "../imageEdits";
import { remapStrokes, type Stroke } from "../strokes";
import { CropOverlay } from "./CropOverlay";

const MARGIN = { width: 48, height: 48 };

interface CropModeProps extends ShownPicture {
  initial: ImageEdits;
  /** As they were drawn under `initial`. */
  strokes: readonly Stroke[];
  onCancel: () => void;
  onApply: (edits: ImageEdits) => void;
}

/** Turns, mirrors and crops a copy of the edits, over the whole picture. */
export function CropMode({ url, source, initial, strokes, onCancel, onApply }: CropModeProps) {
  const { strings } = useAppLanguage();
  // Apart from the crop, so that a drag doesn't carry the strokes over at every move.
  const [whole, setWhole] = useState<ImageEdits>({ ...initial, crop: null });
  // No crop becomes the full rectangle, so that the overlay has corners to drag.
  const [crop, setCrop] = useState(initial.crop ?? FULL_CROP);
  // Carried over from the strokes as given each time, not from the last preview, so repeated turns
  // add up no rounding errors.
  const preview = remapStrokes(strokes, initial, whole, source);
  // A rectangle within a thousandth of the whole counts as no crop, so dragging the corners back
  // out restores the null that the edits began with.
  const edits = { ...whole, crop: isFullCrop(crop) ? null : crop };
  const leave = () => leaveEdits(!plainEqual(edits, initial), onCancel, strings.discardEditsBody);
  const rotate = useRef<HTMLElement>(null);

  // The crop is in fractions of the turned picture, so after a turn the old rectangle would frame
  // another part. It starts again from the whole.
  function turnTo(next: ImageEdits) {
    setWhole(next);
    setCrop(FULL_CROP);
  }

  function mirror() {
    setWhole({ ...whole, flipped: !whole.flipped });
    // Keeps the same part of the picture framed: a crop at 0.1 that is 0.3 wide moves to 1 - 0.1 -
    // 0.3 = 0.6.
    setCrop({ ...crop, x: 1 - crop.x - crop.width });
  }

  return (
    <EditorLayer label={strings.editorCrop} testID="media-editor-crop-mode" onBack={leave}>
      <PictureArea margin={MARGIN} testID="crop-stage">
        {(box) => (
          <EditedImage url={url} source={source} edits={whole} strokes={preview} box={box}>
            {(size) => <CropOverlay crop={crop} size={size} onChange={setCrop} />}
          </EditedImage>
        )}
      </PictureArea>
      <div className={styles.bar}>
        <NativeGlassButton
          ref={rotate}
          symbol="rotate"
          appearance="plain"
          label={strings.editorRotate}
          testID="media-editor-rotate"
          onPress={() => turnTo({ ...whole, rotation: rotatedBy(whole.rotation, 1) })}
        />
        {isEdited(edits) && (
          <Pressable
            hitSlop={10}
            className={styles.textButton}
            testID="media-editor-reset"
            onPress={() => {
              // Goes back to the unedited picture, not to `initial`, so resetting earlier edits is
              // itself a change.
              turnTo(NO_EDITS);
              // This button goes away, and the focus would go with it.
              rotate.current?.focus();
            }}
          >
            <Text variant="callout">{strings.editorReset}</Text>
          </Pressable>
        )}
        <NativeGlassButton
          symbol="mirror"
          appearance={whole.flipped ? "filled" : "plain"}
          label={strings.editorFlip}
          value={whole.flipped ? strings.formatApplied : strings.formatNotApplied}
          testID="media-editor-flip"
          onPress={mirror}
        />
      </div>
      <div className={styles.bar}>
        <CancelButton testID="media-editor-crop-cancel" onPress={leave} />
        <DoneButton testID="media-editor-crop-apply" onPress={() => onApply(edits)} />
      </div>
    </EditorLayer>
  );
}
