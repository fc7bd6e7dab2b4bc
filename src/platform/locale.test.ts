/*
 * Checks against a stubbed `navigator` that `deviceLocales` keeps only the tags that `Intl`
 * accepts.
 */
import { afterEach, expect, test, vi } from "vitest";
import { deviceLocales } from "./locale";

afterEach(() => void vi.unstubAllGlobals());

test("a system language that is no language tag is left out", () => {
  vi.stubGlobal("navigator", { languages: ["C", "en_US", "", "pt-BR"] });
  expect(deviceLocales()).toEqual(["pt-BR"]);
});
