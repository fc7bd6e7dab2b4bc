/*
 * Reads how each device integration stands and puts all of them into one small set of states.
 * Photos and camera depend on a permission, so they are read asynchronously; files, calendar and
 * share depend only on what the browser can do. Reading and asking are kept apart: the reader can
 * run at any time, while a request belongs to a tap, and its result shows in the next reading.
 */
import { type NativeSystemCapability, supportsNativeSystemCapability } from "@/platform/build";
import { cameraPermission, requestCameraPermission } from "@/platform/capture/cameraPermission";
import type { PermissionAnswer } from "@/platform/capture/permission";
import { photoFolderPermission, requestPhotoFolderPermission } from "@/platform/capture/photoFolder";
import { canPickDirectory } from "@/platform/storage/directoryHandles";

/** In the order of their rows. */
export const DEVICE_INTEGRATIONS = ["photos", "camera", "files", "calendar", "share"] as const;

export type DeviceIntegration = (typeof DEVICE_INTEGRATIONS)[number];
/**
 * "unavailable" means that the means are missing, "unknown" that there was no answer or the check
 * failed.
 */
export type IntegrationState = "available" | "limited" | "denied" | "notAsked" | "unavailable" | "unknown";
export type IntegrationStatus = Record<DeviceIntegration, IntegrationState>;

/**
 * The order of the checks decides. An answer that is both granted and limited has to come out as
 * "limited", so that is tested before the grant. Without a grant, every status but "undetermined"
 * counts as denied.
 */
export function mapPermission(answer: PermissionAnswer | null | undefined): IntegrationState {
  if (!answer) return "unknown";
  if (answer.limited) return "limited";
  if (answer.granted) return "available";
  return answer.status === "undetermined" ? "notAsked" : "denied";
}

interface IntegrationProbes {
  capability(name: NativeSystemCapability): boolean;
  photosAvailable(): boolean;
  photosPermission(): Promise<PermissionAnswer>;
  cameraPermission(): Promise<PermissionAnswer>;
}

/**
 * Calls both functions inside the `try`, so a throw from either becomes "unknown". The permission
 * isn't looked up when the means for it are missing.
 */
async function permissionState(available: () => boolean, ask: () => Promise<PermissionAnswer>) {
  try {
    return available() ? mapPermission(await ask()) : "unavailable";
  } catch {
    // The row says that it couldn't be checked.
    return "unknown";
  }
}

/**
 * Takes its sources as an argument, so that the same rules can run on other probes than the
 * browser's.
 */
export function createIntegrationStatusReader(probes: IntegrationProbes) {
  const present = (name: NativeSystemCapability) => (probes.capability(name) ? "available" : "unavailable");
  return async (): Promise<IntegrationStatus> => {
    // `Promise.all` rejects as soon as one promise does. Since `permissionState` catches its own
    // errors, a failing camera check leaves the photos' state intact.
    const [photos, camera] = await Promise.all([
      permissionState(probes.photosAvailable, probes.photosPermission),
      permissionState(() => probes.capability("camera-photo"), probes.cameraPermission),
    ]);
    return {
      photos,
      camera,
      files: present("documents"),
      calendar: present("calendar-new-event"),
      share: present("share-outbound"),
    };
  };
}

/** How things stand. It asks nobody and never fails. */
export const readIntegrations = createIntegrationStatusReader({
  capability: supportsNativeSystemCapability,
  photosAvailable: canPickDirectory,
  photosPermission: photoFolderPermission,
  cameraPermission,
});

/** Asks the person for the permission. Call it inside the tap. */
export async function requestIntegration(id: DeviceIntegration): Promise<void> {
  // Ids other than these two have no permission to ask for, and the call does nothing. The answer
  // isn't returned, so the caller has to read the states again.
  if (id === "photos") await requestPhotoFolderPermission();
  if (id === "camera") await requestCameraPermission();
}
