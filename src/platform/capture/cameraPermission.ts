import { type PermissionAnswer, permissionAnswer } from "./permission";

/** Some browsers go on answering "prompt" after a yes that holds for this visit. */
let grantedThisVisit = false;

/** Whether the browser can show a live camera at all. It says nothing of the device having one. */
export const liveCameraAvailable = (): boolean =>
  typeof globalThis.navigator?.mediaDevices?.getUserMedia === "function";

async function storedState(): Promise<PermissionState> {
  try {
    return (await navigator.permissions.query({ name: "camera" })).state;
  } catch {
    // Older browsers know no permission of this name; only a request shows the answer.
    return "prompt";
  }
}

/** The permission as it stands. Asks nobody. */
export async function cameraPermission(): Promise<PermissionAnswer> {
  const state = await storedState();
  return permissionAnswer(state === "prompt" && grantedThisVisit ? "granted" : state);
}

/** Calls the listener when the permission is changed in the browser's settings, which needn't hide the page. */
export function onCameraPermissionChange(listener: () => void): () => void {
  const ended = new AbortController();
  navigator.permissions?.query({ name: "camera" }).then(
    (status) => status.addEventListener("change", listener, { signal: ended.signal }),
    // A browser that doesn't know the permission reports no change either.
    () => {},
  );
  return () => ended.abort();
}

/** A browser asks only when the camera is opened, so it is opened for a moment. Never rejects. */
export async function requestCameraPermission(): Promise<PermissionAnswer> {
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ video: true });
    for (const track of stream.getTracks()) track.stop();
    grantedThisVisit = true;
  } catch (error) {
    // A camera that is missing or in use is no refusal: starting it reports what is wrong.
    if (error instanceof Error && error.name === "NotAllowedError") {
      grantedThisVisit = false;
      return { granted: false, canAskAgain: (await storedState()) !== "denied", status: "denied" };
    }
  }
  return permissionAnswer("granted");
}
