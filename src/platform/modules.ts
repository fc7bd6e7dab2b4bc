import { createCalendarEvent } from "./calendar";
import { developmentSetting } from "./developmentSettings";
import { browserHandles } from "./files/handles";
import { documentPicker, imagePicker } from "./files/pickers";
import { shareFile } from "./share";

export type OptionalModule = Readonly<Record<string, unknown>>;

const inBrowser = (module: OptionalModule) => (typeof document === "undefined" ? null : module);

/** The modules that a browser can serve. Each is looked at anew on every question. */
const REGISTRY = new Map<string, () => OptionalModule | null>([
  [
    "updates",
    () => ({
      runtimeVersion: developmentSetting("runtimeVersion") ?? "1.0.0-native-baseline-21",
      channel: developmentSetting("channel") ?? "production",
      updateId: null,
      createdAt: __BUILD_DAY__,
      embedded: true,
      reload: () => location.reload(),
    }),
  ],
  ["calendar", () => inBrowser({ createCalendarEvent })],
  ["imagePicker", () => inBrowser(imagePicker)],
  ["documentPicker", () => inBrowser(documentPicker)],
  ["fileSystem", () => inBrowser(browserHandles)],
  // No browser has a sheet that translates a text.
  ["OrvellineClipboard", () => inBrowser({ translation: false })],
  ["sharing", () => inBrowser({ shareFile })],
]);

/** The module of that name; null when this platform has none. */
export function optionalModule(name: string): OptionalModule | null {
  return REGISTRY.get(name)?.() ?? null;
}

/** Adds a module whose code loads later than the platform's. */
export function registerOptionalModule(name: string, module: OptionalModule): void {
  REGISTRY.set(name, () => module);
}
