/*
 * Takes photos inside the composer and hands each one straight to the import. The panel holds the
 * choices (side, flash, open options, last failure), while `useCamera` owns the permission, the
 * stream and the capturing flag. A tap on the shutter runs `takePhoto`, which stays in `capture`
 * until the import is done with the photo, and the back, shutter and flip buttons are locked for
 * that time. If the camera can't be used, `CameraBody` offers the system's camera instead.
 */
import { useState } from "react";
import { MorphGlassPill } from "@/design/controls/MorphGlassPill";
import { Icon } from "@/design/icons/Icon";
import { type ControlIconName, NativeControlIcon } from "@/design/icons/NativeControlIcon";
import { Pressable, type PressableProps } from "@/design/Pressable";
import { chosenMedia } from "@/media/import/pickedMedia";
import { type CameraFacing, type FlashMode, flashAvailable } from "@/platform/capture/liveCamera";
import { useAppLanguage } from "@/strings/useAppLanguage";
import { GalleryButton, GlassIconButton, PanelBar } from "../PanelButtons";
import type { PanelProps } from "../toolsProps";
import { usePanelImport } from "../usePanelImport";
import { CameraBody, CameraNote, Shutter } from "./CameraViews";
import styles from "./capture.module.css";
import { useCamera } from "./useCamera";

/** `name` is both the icon's role and the key of the label. */
const FLASH = {
  auto: { name: "flashAuto", next: "on" },
  on: { name: "flashOn", next: "off" },
  off: { name: "flashOff", next: "auto" },
} as const;

interface ComposerCameraPanelProps extends PanelProps {
  /** How many more attachments the message can take. */
  room: number;
  /**
   * Offered when the permission is missing and also when the camera failed to start.
   */
  onSystemCamera(): void;
  onScan(): void;
}

/**
 * `className` comes after the spread, so each option keeps the same look whatever is passed in.
 */
function Option({ icon, ...button }: PressableProps & { icon: ControlIconName }) {
  return (
    <Pressable {...button} className={styles.option}>
      <NativeControlIcon name={icon} size={22} />
    </Pressable>
  );
}

/** The camera inside the tools. Each photo goes to the tray at once. */
export function ComposerCameraPanel({ room, onSystemCamera, onScan, ...panel }: ComposerCameraPanelProps) {
  const { active, onBack } = panel;
  const { strings } = useAppLanguage();
  // The camera effect depends on this value: a flip stops the running stream and starts another,
  // and the shutter stays disabled until that one is ready. Flipping is barred during a capture,
  // as it would stop the stream the picture comes from.
  const [facing, setFacing] = useState<CameraFacing>("back");
  // Each tap moves one step through `FLASH`: auto, on, off, and auto again.
  const [flash, setFlash] = useState<FlashMode>("auto");
  // This stays set while the camera is unusable. The popover also needs `camera.usable`, so it
  // hides for that time and comes back with the camera.
  const [optionsOpen, setOptionsOpen] = useState(false);
  const [failed, setFailed] = useState(false);
  const camera = useCamera(active, facing);
  const importMedia = usePanelImport(panel);
  // If `room` falls to 0 while the last photo is still being taken or imported, the note about the
  // full tray waits until the capture has ended. The shutter is disabled then anyway, through
  // `canCapture`.
  const full = room <= 0 && !camera.capturing;

  async function takePhoto() {
    // Clears the note of an earlier failure before the new attempt, so it doesn't stand over a
    // capture in progress.
    setFailed(false);
    // `capture` answers false if no camera is running, or if taking the picture or importing it
    // rejects. The file name is the same for each photo.
    setFailed(!(await camera.capture(flash, (photo) => importMedia([chosenMedia(photo, "Photo.jpg")]))));
  }

  return (
    <section className={styles.panel} aria-label={strings.camera} data-testid="camera-panel">
      <CameraBody
        camera={camera}
        name="camera"
        label={strings.camera}
        whenRefused={<GalleryButton title={strings.useSystemCamera} onPress={onSystemCamera} />}
        whenBroken={<GalleryButton primary title={strings.useSystemCamera} onPress={onSystemCamera} />}
      />
      {full && !failed && active && (
        <CameraNote text={strings.galleryTrayFull} place={{ top: 12 }} testID="camera-full" />
      )}
      {failed && (
        <CameraNote text={strings.cameraUnavailable} place={{ bottom: 84 }} testID="camera-failed" />
      )}
      <PanelBar backDisabled={camera.capturing} backTestID="camera-back" onBack={onBack}>
        <Shutter
          label={strings.takePhoto}
          disabled={full || !camera.canCapture}
          aria-busy={camera.capturing}
          onPress={takePhoto}
          testID="camera-shutter"
        />
        <GlassIconButton
          label={strings.cameraOptions}
          aria-expanded={optionsOpen && camera.usable}
          disabled={!camera.usable}
          onPress={() => setOptionsOpen(!optionsOpen)}
          testID="camera-options"
        >
          <Icon name="more" size={22} />
        </GlassIconButton>
      </PanelBar>
      {optionsOpen && camera.usable && (
        <MorphGlassPill
          tint="var(--color-cameraControlFill)"
          className={styles.options}
          testID="camera-options-popover"
        >
          <Option
            icon="flip"
            label={strings.flipCamera}
            disabled={camera.capturing}
            onPress={() => setFacing(facing === "back" ? "front" : "back")}
            testID="camera-flip"
          />
          {flashAvailable() && (
            <Option
              icon={FLASH[flash].name}
              label={strings[FLASH[flash].name]}
              onPress={() => setFlash(FLASH[flash].next)}
              testID="camera-flash"
              data-every-tap
            />
          )}
          <Option icon="scan" label={strings.scanDocument} onPress={onScan} testID="camera-scan" />
        </MorphGlassPill>
      )}
    </section>
  );
}
