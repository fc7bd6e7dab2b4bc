/*
 * Reads, at the moment of the call, what the running build and its native module offer, and
 * condenses it into a plain object. The module is optional, so absent or malformed values end up
 * as null or false instead of throwing. The per-surface and per-package answers are gathered
 * first, since the closing identity verdict is computed from them. Nothing is cached here, so a
 * second call looks again.
 */
import * as gate from "@/diagnostics/labGate";
import { photoLibraryAvailable } from "@/media/library/photoLibrary";
import { supportsNativeSystemCapability as supports, updateService } from "@/platform/build";
import { optionalModule } from "@/platform/modules";
import { systemVersion } from "@/platform/systemVersion";
import type { NativeViews } from "@/surfaces/host/nativeViews";
import {
  NATIVE_SURFACE_CAPABILITIES,
  NATIVE_SURFACE_PROTOCOL,
  supportsProfilePaneClose,
  supportsSurface,
} from "@/surfaces/host/protocol";
import { nativePreviewWindowAvailable } from "@/surfaces/preview/messageActionsModule";

/**
 * Any one of these runtimes satisfies the identity check. The element type is unknown so that
 * includes accepts a runtime that may be null.
 */
const IDENTITY_RUNTIMES: readonly unknown[] = [
  gate.EXPECTED_BASELINE_RUNTIME,
  gate.EXPECTED_BASELINE_19_RUNTIME,
  gate.EXPECTED_BASELINE_16_RUNTIME,
  gate.EXPECTED_BASELINE_15_RUNTIME,
  gate.EXPECTED_BASELINE_12_RUNTIME,
  gate.EXPECTED_BASELINE_09_RUNTIME,
  gate.EXPECTED_BASELINE_08_RUNTIME,
  gate.EXPECTED_BASELINE_07_RUNTIME,
];

const numberOrNull = (value: unknown) => (typeof value === "number" ? value : null);

export type NativeBaselineSnapshot = ReturnType<typeof readNativeBaselineSnapshot>;

/** What the running build offers now. It asks for no permission. */
export function readNativeBaselineSnapshot() {
  const module = optionalModule("OrvellineNativeSurfaces");
  const views = module?.views as Partial<NativeViews> | undefined;
  // Both views must be there: with a host but no slot, every surface below counts as unavailable,
  // whatever the module claims to support.
  const viewsRegistered = Boolean(views?.NativeSurfaceHost && views.NativeSurfaceSlot);
  const protocol = numberOrNull(module?.protocolVersion);
  // An empty version string becomes null as well, because of || in place of ??.
  const runtime = updateService()?.runtimeVersion || null;
  const surfaces = NATIVE_SURFACE_CAPABILITIES.map((surface) => ({
    surface,
    available: viewsRegistered && supportsSurface(module, surface),
  }));
  // One missing capability here is enough to make identityConfirmed false.
  const packages = [
    { name: "media library", available: photoLibraryAvailable() },
    { name: "image picker", available: supports("photos") && supports("camera-photo") },
    { name: "document picker", available: supports("documents") },
    { name: "file system", available: supports("app-files") },
    { name: "calendar", available: supports("calendar-new-event") },
    { name: "sharing", available: supports("share-outbound") },
  ];
  const profilePaneClose = viewsRegistered && supportsProfilePaneClose(module);
  return {
    platform: "android",
    osVersion: systemVersion(),
    protocol,
    runtime,
    viewsRegistered,
    surfaces,
    packages,
    profilePaneClose,
    contextMenuProtocol: numberOrNull(optionalModule("OrvellineMessageActions")?.contextMenuProtocol),
    contextMenuAvailable: false,
    previewWindowAvailable: nativePreviewWindowAvailable(),
    identityConfirmed:
      IDENTITY_RUNTIMES.includes(runtime) &&
      protocol === NATIVE_SURFACE_PROTOCOL &&
      profilePaneClose &&
      [...surfaces, ...packages].every(({ available }) => available),
  };
}
