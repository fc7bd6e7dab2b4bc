import { useEffect, useRef, useState } from "react";
import { createGeneration } from "@/lib/generation";
import { together } from "@/lib/listen";
import { useOnChange } from "@/lib/useOnChange";
import { useStore } from "@/lib/useStore";
import { appState } from "@/platform/appState";
import {
  cameraPermission,
  onCameraPermissionChange,
  requestCameraPermission,
} from "@/platform/capture/cameraPermission";
import {
  type CameraFacing,
  type FlashMode,
  type LiveCamera,
  startCamera,
} from "@/platform/capture/liveCamera";
import type { PermissionAnswer } from "@/platform/capture/permission";

/** Null until it is known. Asks by itself once; it is read again whenever the person may have changed it. */
function useCameraPermission(wanted: boolean) {
  const [permission, setPermission] = useState<PermissionAnswer | null>(null);
  const [answers] = useState(createGeneration);
  const asked = useRef(false);

  useEffect(() => {
    if (!wanted) return;
    async function read() {
      const isCurrent = answers.next();
      const answer = await cameraPermission();
      if (!isCurrent()) return;
      setPermission(answer);
      if (answer.granted || !answer.canAskAgain || asked.current) return;
      asked.current = true;
      setPermission(await requestCameraPermission());
    }
    void read();
    return together(onCameraPermissionChange(read), answers.cancel);
  }, [wanted, answers]);

  return { permission, askPermission: () => void requestCameraPermission().then(setPermission) };
}

export type Camera = ReturnType<typeof useCamera>;

/** The live camera of a panel. It runs only while the panel is active and the app is in front. */
export function useCamera(active: boolean, facing: CameraFacing) {
  const wanted = useStore(appState) === "active" && active;
  const { permission, askPermission } = useCameraPermission(wanted);
  const [preview, setPreview] = useState<HTMLVideoElement | null>(null);
  const [running, setRunning] = useState<LiveCamera | null>(null);
  const [startFailed, setStartFailed] = useState(false);
  const [capturing, setCapturing] = useState(false);
  const granted = permission?.granted === true;
  const usable = granted && !startFailed && active;

  // A call may have taken the camera, or a setting: whoever returns from there gets it back.
  useOnChange(wanted && granted, () => setStartFailed(false));

  useEffect(() => {
    if (!preview || !wanted) return;
    const camera: LiveCamera = startCamera(preview, facing, {
      onReady: () => setRunning(camera),
      onFailure: () => setStartFailed(true),
    });
    return together(camera.stop, () => setRunning(null));
  }, [preview, wanted, facing]);

  return {
    permission,
    askPermission,
    startFailed,
    usable,
    attachPreview: setPreview,
    capturing,
    canCapture: usable && running !== null && !capturing,

    /** Takes a picture and stays capturing until `use` is done with it. Answers whether both went well. */
    async capture(flash: FlashMode, use: (picture: Blob) => unknown): Promise<boolean> {
      if (!running) return false;
      setCapturing(true);
      const taken = await running
        .takePicture(flash)
        .then(use)
        .then(
          () => true,
          () => false,
        );
      setCapturing(false);
      return taken;
    },
  };
}
