import { updateService } from "@/platform/build";

export { timelineBenchmarkEnabled } from "@/platform/developmentSettings";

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

/** Opened in place of the notebook while the benchmark is on. */
export const timelineBenchmarkDatabaseName = "orvelline-timeline-benchmark.db";
