/*
 * Decides whether the labs of the native views may open, by comparing the running build's runtime
 * version with a fixed list. The comparison is exact, so a new baseline opens the labs only once
 * its full string stands in OPENING_RUNTIMES. Declaring a constant here isn't enough for that.
 */
import { updateService } from "@/platform/build";
import { diagnosticsBlocked } from "./access";

export const EXPECTED_BASELINE_RUNTIME = "1.0.0-native-baseline-20";
export const EXPECTED_BASELINE_19_RUNTIME = "1.0.0-native-baseline-19";
const EXPECTED_BASELINE_18_RUNTIME = "1.0.0-native-baseline-18";
const EXPECTED_BASELINE_17_RUNTIME = "1.0.0-native-baseline-17";
export const EXPECTED_BASELINE_16_RUNTIME = "1.0.0-native-baseline-16";
export const EXPECTED_BASELINE_15_RUNTIME = "1.0.0-native-baseline-15";
export const EXPECTED_BASELINE_14_RUNTIME = "0.0.24-native-baseline-14";
export const EXPECTED_BASELINE_13_RUNTIME = "0.0.23-native-baseline-13";
export const EXPECTED_BASELINE_12_RUNTIME = "0.0.22-native-baseline-12";
export const EXPECTED_BASELINE_11_RUNTIME = "0.0.21-native-baseline-11";
export const EXPECTED_BASELINE_10_RUNTIME = "0.0.20-native-baseline-10";
export const EXPECTED_BASELINE_09_RUNTIME = "0.0.19-native-baseline-09";
export const EXPECTED_BASELINE_08_RUNTIME = "0.0.18-native-baseline-08";
export const EXPECTED_BASELINE_07_RUNTIME = "0.0.17-native-baseline-07";

/** The release's own runtime is none of these. */
const OPENING_RUNTIMES: readonly unknown[] = [
  EXPECTED_BASELINE_RUNTIME,
  EXPECTED_BASELINE_19_RUNTIME,
  EXPECTED_BASELINE_18_RUNTIME,
  EXPECTED_BASELINE_17_RUNTIME,
  EXPECTED_BASELINE_16_RUNTIME,
  EXPECTED_BASELINE_15_RUNTIME,
  "0.0.15-native-baseline-05",
  "0.0.13-native-baseline-03",
  "0.0.12-native-baseline-02",
];

/** Whether the labs of the native views open: on a known baseline, where the diagnostics aren't blocked. */
export function canAccessNativeBaselineLabs(): boolean {
  // The list is typed as unknown so that a missing version can be looked up too. Without an update
  // service the lookup is for undefined, which isn't in the list, and the labs stay closed.
  return !diagnosticsBlocked() && OPENING_RUNTIMES.includes(updateService()?.runtimeVersion);
}
