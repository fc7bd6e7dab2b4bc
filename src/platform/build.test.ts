/*
 * Checks how the build's number and capabilities are derived from optional modules, which a fake
 * registry replaces; it is emptied before each test.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { type NativeSystemCapability, nativeBaselineNumber, supportsNativeSystemCapability } from "./build";
import { fakeModules } from "./fakes/modules";

vi.mock("./modules", () => import("./fakes/modules"));
beforeEach(() => fakeModules.clear());

// The digits must end the string, so "20b" gives null, while "07" is read as decimal 7.
test.each([
  ["1.0.0-native-baseline-20", 20],
  ["0.0.17-native-baseline-07", 7],
  ["1.0.0-native-baseline-", null],
  ["1.0.0-native-baseline-20b", null],
  [21, null],
])("the baseline of %j is %j", (runtimeVersion, baseline) => {
  expect(nativeBaselineNumber()).toBeNull();
  fakeModules.set("updates", { runtimeVersion });
  expect(nativeBaselineNumber()).toBe(baseline);
});

test("a capability needs its module with every operation", () => {
  fakeModules.set("imagePicker", { pickFromLibrary() {}, takePhoto() {} });
  // Taking photos also needs requestCameraPermission, absent here; "toString" is inherited, not an
  // own key.
  const asked = ["photos", "camera-photo", "documents", "toString"] as NativeSystemCapability[];
  expect(asked.filter(supportsNativeSystemCapability)).toEqual(["photos"]);
});
