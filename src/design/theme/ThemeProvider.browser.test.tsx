/*
 * Follows appearance preferences from the provider's setters, storage, the device and the language
 * through to the theme object and the styles the browser computes. Most tests mount one hook under
 * ThemeProvider and act on its result; the text test renders elements instead, because scale and
 * cap take effect only in CSS.
 */
import { afterEach, expect, test, vi } from "vitest";
import { cdp, page } from "vitest/browser";
import { renderHook } from "vitest-browser-react";
import { Storage } from "@/platform/storage/keyValue";
import { loadOtherLanguages, setAppLanguage } from "@/strings/language";
import { readThemePreference, writeTextSizePreference } from "@/strings/preferences";
import { renderThemed } from "@/testing/render";
import { css } from "../css";
import { Text } from "../Text";
import { ForceDarkTheme } from "./ForceDarkTheme";
import { ThemeProvider } from "./ThemeProvider";
import { darkTheme, lightTheme } from "./theme";
import { typography } from "./tokens";
import { useFontPreference, useTheme, useThemePreference } from "./useTheme";

const root = document.documentElement;
const styleOf = (text: string) => getComputedStyle(page.getByText(text).element());

/**
 * Joins the theme and both preference hooks in one result, so a test can call a setter and see the
 * theme that follows from it.
 */
function renderProvided() {
  return renderHook(() => ({ theme: useTheme(), ...useThemePreference(), ...useFontPreference() }), {
    wrapper: ThemeProvider,
  });
}

// The provider reads stored preferences when it mounts, so a leftover value would change the next
// test's start. Restoring the mocks also makes storage writable again after the test that lets it
// fail.
afterEach(() => {
  vi.restoreAllMocks();
  setAppLanguage("system");
  localStorage.clear();
});

test("a chosen mode is stored and reaches every colour variable", async () => {
  const { result, act } = await renderProvided();
  for (const { mode, colors, elevation } of [darkTheme, lightTheme]) {
    await act(() => result.current.setPreference(mode));
    // The provider sets its variables on the root element, so they are read there.
    const style = getComputedStyle(root);
    const variables = Object.keys(colors).map((role) => [role, style.getPropertyValue(`--color-${role}`)]);
    expect(Object.fromEntries(variables)).toEqual(colors);
    expect(style.getPropertyValue("--shadow-float")).toBe(elevation.float);
    expect(style.colorScheme).toContain(mode);
    expect(readThemePreference()).toBe(mode);
  }
});

test("a choice that can't be stored holds for this run", async () => {
  const { result, act } = await renderProvided();
  vi.spyOn(Storage, "setItemSync").mockImplementation(() => {
    throw new Error("full");
  });
  await act(() => result.current.setPreference("dark"));
  // The provider writes a choice before it sets its state. The new mode therefore arrives only as
  // long as the failed write doesn't throw out of the setter; storage still yields "system".
  expect([result.current.theme.mode, readThemePreference()]).toEqual(["dark", "system"]);
});

test("the device's scheme is followed", async () => {
  const { result } = await renderProvided();
  // Whichever scheme the browser starts with, one of the two steps is a real change.
  for (const value of ["dark", "light"]) {
    await cdp().send("Emulation.setEmulatedMedia", { features: [{ name: "prefers-color-scheme", value }] });
    await expect.poll(() => result.current.theme.mode).toBe(value);
  }
});

test("a font applies once loaded and gives way to Japanese; other languages leave the theme as it is", async () => {
  await loadOtherLanguages();
  const { result, act } = await renderProvided();
  const family = () => result.current.theme.type.body.fontFamily;
  await act(() => result.current.setFont("lora"));
  await expect.poll(family).toBe("Lora_400Regular");
  // Checks that faces were added for the chosen font and for no other family.
  expect(new Set([...document.fonts].map((face) => face.family.slice(0, 4)))).toEqual(new Set(["Lora"]));

  const { theme } = result.current;
  await act(() => setAppLanguage("pt"));
  // The same object, not an equal one: a new theme would redraw every screen, and the font in
  // effect hasn't changed.
  expect(result.current.theme).toBe(theme);
  await act(() => setAppLanguage("ja"));
  // Japanese puts the system font in effect, which has no family name here, while the preference
  // stays "lora" and applies again once the language changes back.
  expect([family(), result.current.font]).toEqual([undefined, "lora"]);
  await act(() => setAppLanguage("en"));
  expect(family()).toBe("Lora_400Regular");
});

test("text follows the text size and the font scale up to its cap, also where dark is forced", async () => {
  writeTextSizePreference("large");
  await renderThemed(
    <div style={css({ "--font-scale": 2 })}>
      <Text>free</Text>
      <p style={css(typography.body, { "--cap": 1.5 })}>computed</p>
      <ForceDarkTheme>
        <Text cap={1}>capped</Text>
      </ForceDarkTheme>
    </div>,
  );
  // At the large text size body text is 19px on 25px, doubled here by the scale of 2.
  expect(styleOf("free")).toMatchObject({ fontSize: "38px", lineHeight: "50px", color: "rgb(17, 17, 17)" });
  // The raw token knows nothing of the text size: 17px on 22px, times the cap of 1.5 because the
  // scale of 2 exceeds it.
  expect(styleOf("computed")).toMatchObject({ fontSize: "25.5px", lineHeight: "33px" });
  // A cap of 1 cancels the scale but keeps the large size, which shows that the forced dark theme
  // replaces the colours only.
  expect(styleOf("capped")).toMatchObject({
    fontSize: "19px",
    lineHeight: "25px",
    color: "rgb(255, 255, 255)",
  });
});

test("without a provider there is a base theme but no preference", async () => {
  // The identical object is returned, whereas the provider always builds a new one with the
  // control style added.
  expect((await renderHook(useTheme)).result.current).toBe(lightTheme);
  await expect(renderHook(useFontPreference)).rejects.toThrow(
    "useFontPreference must be used inside <ThemeProvider>",
  );
});
