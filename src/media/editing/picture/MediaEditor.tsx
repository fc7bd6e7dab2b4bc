/*
 * Keeps the pending changes to one picture in state: edits (turn, mirror, crop), strokes and the
 * save status. The caption stays with the owner and comes back through `asset`. Crop and draw
 * modes open over the editor, each starting from the current values and handing back a full
 * replacement when applied. Done flattens the changes into a new file and passes it to `onDone`.
 * Leaving asks first if there is something to lose.
 */
import { useState } from "react";
import { leaveEdits } from "@/design/alerts/leaveEdits";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { NativeGlassButton } from "@/design/controls/NativeGlassButton";
import { radius } from "@/design/theme/tokens";
import { diagnostics } from "@/diagnostics/diagnostics";
import { plainEqual } from "@/lib/plainEqual";
import { canDrawOffscreen } from "@/platform/images";
import { seemsOutOfRoom } from "@/platform/storage/fullDisk";
import { useAppLanguage } from "@/strings/useAppLanguage";
import type { AttachmentTrayItem } from "../../tray/attachmentTray";
import { useClosing } from "../../viewer/useClosing";
import { CaptionField } from "../CaptionField";
import { EditedImage } from "../EditedFrame";
import { EditorLayer, FailureLine, NoteLine, PictureArea } from "../EditorLayer";
import styles from "../editor.module.css";
import { CancelButton, DoneButton } from "../editorButtons";
import { type ImageEdits, isEdited, NO_EDITS } from "../imageEdits";
import type { EditedImageFile } from "../renderImage";
import { remapStrokes, type Stroke } from "../strokes";
import { CropMode } from "./CropMode";
import { DrawMode } from "./DrawMode";
import { flatten } from "./flatten";
import { sourceSize, usePictureUrl } from "./usePictureUrl";

const MARGIN = { width: 32, height: 16 };

interface MediaEditorProps {
  /** Give each asset an editor of its own. */
  asset: AttachmentTrayItem;
  /** Where only the caption was changed, it stays as it is written when the editor is left. */
  keepsCaption: boolean;
  /** What the caption goes back to when the edits are discarded. */
  firstCaption: string;
  /**
   * The editor keeps no copy of the text. What is typed goes out here and is shown once it returns
   * as `asset.caption`.
   */
  onCaptionChange: (text: string) => void;
  onCancel: () => void;
  /**
   * Takes the new file over, and closes the editor. There is none when only the caption has changed.
   * A rejection counts as a failed save.
   */
  onDone: (file: EditedImageFile | null) => Promise<void>;
}

/** Edits one still picture into a new file. The picture's own file is never changed. */
export function MediaEditor({
  asset,
  keepsCaption,
  firstCaption,
  onCaptionChange,
  onCancel,
  onDone,
}: MediaEditorProps) {
  const { strings } = useAppLanguage();
  const fade = useClosing(onCancel);
  // Undefined while the lookup runs, which leaves the picture area blank, and null when the
  // picture can't be drawn, which shows the note. The tools are disabled in both cases.
  const url = usePictureUrl(asset);
  const source = sourceSize(asset);
  const [mode, setMode] = useState<"main" | "crop" | "draw">("main");
  const [edits, setEdits] = useState(NO_EDITS);
  // Points are fractions of the picture as edited, not of the source, so they have to be remapped
  // whenever `edits` changes.
  const [strokes, setStrokes] = useState<readonly Stroke[]>([]);
  const [status, setStatus] = useState<"idle" | "busy" | "failed" | "noRoom">("idle");
  const caption = asset.caption ?? "";
  const busy = status === "busy";
  const toMain = () => setMode("main");

  const changed = isEdited(edits) || strokes.length > 0;
  // Spaces at either end don't count: "Hi " against a first caption of "Hi" is no change.
  const captionChanged = caption.trim() !== firstCaption.trim();

  /** What is being saved closes the editor by itself, and it is never thrown away. */
  function leave() {
    if (busy) return;
    // With the picture untouched, a new caption alone asks the question only where `keepsCaption`
    // is false.
    if (!changed && (keepsCaption || !captionChanged)) return fade.close();
    function discard() {
      // The owner already has the typed text, so discarding must write the first caption back.
      // This also happens where `keepsCaption` is true, once the picture itself was changed.
      onCaptionChange(firstCaption);
      fade.close();
    }
    leaveEdits(true, discard, strings.discardEditsBody);
  }

  function save() {
    // With nothing to save the editor just closes, and `onDone` is not called.
    if (!changed && !captionChanged) return fade.close();
    setStatus("busy");
    // Rendering and the owner's takeover form one promise, so a rejection from either ends in the
    // same handler. On success the status stays busy until the owner closes the editor, so Done
    // can't start a second save.
    const saved = changed ? flatten(asset, { edits, strokes, labels: [] }).then(onDone) : onDone(null);
    saved.catch((error) => {
      diagnostics.report("image_edit_failed", error);
      // Leaving "busy" enables the controls again. Edits and strokes are still in state, so Done
      // can be pressed once more.
      setStatus(seemsOutOfRoom(error) ? "noRoom" : "failed");
    });
  }

  function applyEdits(next: ImageEdits) {
    // Moves the strokes from the old frame to the new one, so they stay on the same spots of the
    // photo. Applying a crop that changed nothing skips this and leaves the strokes exactly as
    // they were.
    if (!plainEqual(next, edits)) setStrokes(remapStrokes(strokes, edits, next, source));
    setEdits(next);
    toMain();
  }

  function applyStrokes(next: readonly Stroke[]) {
    setStrokes(next);
    toMain();
  }

  // A tool is filled once its kind of change is present, and it waits for `url` because neither
  // mode is mounted without one.
  const tool = (name: "crop" | "draw", label: string, used: boolean, testID: string) => (
    <NativeGlassButton
      inPill
      symbol={name}
      appearance={used ? "filled" : "plain"}
      label={label}
      disabled={busy || !url}
      testID={testID}
      onPress={() => setMode(name)}
    />
  );

  // The tools appear only where offscreen drawing works and the asset has both a width and a
  // height. Without them `sourceSize` falls back to 1 for the unknown side, which is no real shape
  // to crop or draw by. The caption can still be edited then.
  return (
    <>
      <EditorLayer label={strings.viewerEdit} testID="media-editor" fade={fade} onBack={leave}>
        <div className={styles.bar}>
          <CancelButton disabled={busy} testID="media-editor-cancel" onPress={leave} />
          {canDrawOffscreen() && Boolean(asset.width && asset.height) && (
            <MorphGlassPill className={styles.tools} style={{ borderRadius: 24 }}>
              {tool("crop", strings.editorCrop, isEdited(edits), "media-editor-crop-toggle")}
              {tool("draw", strings.editorDraw, strokes.length > 0, "media-editor-draw")}
            </MorphGlassPill>
          )}
        </div>
        <PictureArea margin={MARGIN} testID="media-editor-stage-area">
          {(box) =>
            url ? (
              <EditedImage
                {...{ url, source, edits, strokes, box }}
                radius={radius.md}
                testID="media-editor-stage"
              />
            ) : (
              url === null && <NoteLine text={strings.attachmentUnavailable} />
            )
          }
        </PictureArea>
        {(status === "failed" || status === "noRoom") && (
          <FailureLine
            text={strings.editorFailed}
            noRoom={status === "noRoom"}
            testID="media-editor-failed"
          />
        )}
        <div className={styles.captionRow}>
          <CaptionField
            value={caption}
            busy={busy}
            testID="media-editor-caption"
            onChange={onCaptionChange}
          />
          <DoneButton busy={busy} testID="media-editor-done" onPress={save} />
        </div>
      </EditorLayer>
      {url && mode === "crop" && (
        <CropMode {...{ url, source, strokes }} initial={edits} onCancel={toMain} onApply={applyEdits} />
      )}
      {url && mode === "draw" && (
        <DrawMode {...{ url, source, edits }} initial={strokes} onCancel={toMain} onApply={applyStrokes} />
      )}
    </>
  );
}
