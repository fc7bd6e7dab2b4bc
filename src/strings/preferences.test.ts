/*
 * Puts five stored preferences through the same two tests, one row each. A row pairs a reader and
 * a writer with a valid value, the default and the code reported when the write fails. A fake
 * store takes the place of the real one and is emptied after every test, because the first test
 * expects the default before anything is written.
 */
import { afterEach, describe, expect, test, vi } from "vitest";
import { diagnostics } from "@/diagnostics/diagnostics";
import { Storage, storedValues } from "@/platform/fakes/keyValue";
import * as preferences from "./preferences";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

afterEach(() => {
  storedValues.clear();
  vi.restoreAllMocks();
});

const broken = new Error("the store is broken");
function fail(): never {
  throw broken;
}

describe.each([
  {
    name: "theme",
    read: preferences.readThemePreference,
    // Bound to its value here, because each writer accepts a type of its own.
    write: () => preferences.writeThemePreference("dark"),
    value: "dark",
    fallback: "system",
    code: "theme_preference_write_failed",
  },
  {
    name: "font",
    read: preferences.readFontPreference,
    write: () => preferences.writeFontPreference("dev-avenir"),
    value: "dev-avenir",
    fallback: "system",
    code: "font_preference_write_failed",
  },
  {
    name: "textSize",
    read: preferences.readTextSizePreference,
    write: () => preferences.writeTextSizePreference("large"),
    value: "large",
    fallback: "medium",
    code: "text_size_preference_write_failed",
  },
  {
    name: "controlStyle",
    read: preferences.readControlStylePreference,
    write: () => preferences.writeControlStylePreference("tinted"),
    value: "tinted",
    fallback: "glass",
    code: "control_style_preference_write_failed",
  },
  {
    name: "language",
    read: preferences.readLanguagePreference,
    write: () => preferences.writeLanguagePreference("ja"),
    value: "ja",
    fallback: "system",
    code: "language_preference_write_failed",
  },
])("the $name preference", ({ name, read, write, value, fallback, code }) => {
  const key = `orvelline.preferences.${name}`;

  test("is stored as plain text and read back only when it is exactly a valid value", () => {
    expect(read()).toBe(fallback);
    write();
    // The whole store is compared, so a second key or added quotes would fail.
    expect([...storedValues]).toEqual([[key, value]]);
    expect(read()).toBe(value);

    // For the theme these are "DARK" and "dark ": neither case nor space is forgiven.
    for (const almost of [value.toUpperCase(), `${value} `]) {
      storedValues.set(key, almost);
      expect(read()).toBe(fallback);
    }
  });

  test("survives a store that throws, and reports only the write", () => {
    const report = vi.spyOn(diagnostics, "report").mockImplementation(() => {});
    vi.spyOn(Storage, "getItemSync").mockImplementation(fail);
    vi.spyOn(Storage, "setItemSync").mockImplementation(fail);

    expect(read()).toBe(fallback);
    write();
    // The read failed too, but only the write leaves a report, with the original error.
    expect(report.mock.calls).toEqual([[code, broken]]);
  });
});
