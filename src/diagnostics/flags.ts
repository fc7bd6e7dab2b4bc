import { updateService } from "@/platform/build";
import { developmentSetting } from "@/platform/developmentSettings";

/** The release channel of this build; null when it has none. */
export function updatesChannel(): string | null {
  return updateService()?.channel ?? null;
}

/** On a public channel the diagnostic tools are hidden until they are unlocked on the device. */
export function isPublicChannel(): boolean {
  const channel = updatesChannel();
  return channel === "testers" || channel === "production";
}

export const stressLabEnabled = updatesChannel() === "development";

/** While it is on, the app leaves the notebook, its folder copy and its journal of drafts alone. */
export const timelineBenchmarkEnabled = developmentSetting("timelineBenchmark") === "1";

/** Opened in place of the notebook while the benchmark is on. */
export const timelineBenchmarkDatabaseName = "orvelline-timeline-benchmark.db";
