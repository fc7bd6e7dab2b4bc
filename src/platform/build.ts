import { optionalModule } from "./modules";

/** What is known about the running build. */
export interface UpdateService {
  runtimeVersion: string | null;
  channel: string | null;
  /** Null for a build that came whole, which every build here does. */
  updateId: string | null;
  /** Milliseconds since the epoch. */
  createdAt: number | null;
  embedded: boolean;
  reload(): void;
}

export function updateService(): UpdateService | null {
  return optionalModule("updates") as UpdateService | null;
}

/** The number at the end of the runtime version; null counts as below every minimum. */
export function nativeBaselineNumber(): number | null {
  const version = updateService()?.runtimeVersion;
  const digits = typeof version === "string" ? /-native-baseline-(\d+)$/.exec(version)?.[1] : undefined;
  return digits === undefined ? null : Number(digits);
}

const CAPABILITIES = {
  photos: { module: "imagePicker", operations: ["pickFromLibrary"] },
  "camera-photo": { module: "imagePicker", operations: ["takePhoto", "requestCameraPermission"] },
  documents: { module: "documentPicker", operations: ["pickDocuments"] },
  "app-files": { module: "fileSystem", operations: ["file", "directory"] },
  "calendar-new-event": { module: "calendar", operations: ["createCalendarEvent"] },
  "share-outbound": { module: "sharing", operations: ["shareFile"] },
};

export type NativeSystemCapability = keyof typeof CAPABILITIES;

/** Whether the capability's module is present with every operation that its feature calls. */
export function supportsNativeSystemCapability(name: NativeSystemCapability): boolean {
  if (!Object.hasOwn(CAPABILITIES, name)) return false;
  const { module, operations } = CAPABILITIES[name];
  const found = optionalModule(module);
  return operations.every((operation) => typeof found?.[operation] === "function");
}
