/*
 * Drives the appearance panel through clicks and keys and compares the screen with the stored
 * preferences. The theme has to be stored at once, while language, font and text size have to wait
 * for Apply, whether the panel's own button or an owner calls it.
 */
import { afterEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { loadOtherLanguages, setAppLanguage } from "@/strings/language";
import {
  readFontPreference,
  readLanguagePreference,
  readTextSizePreference,
  readThemePreference,
  writeFontPreference,
} from "@/strings/preferences";
import { renderThemed } from "@/testing/render";
import { AppearanceSettings, type SettingsAction } from "./AppearanceSettings";

const apply = page.getByTestId("settings-apply");
const slider = page.getByRole("slider");

// Language and stored preferences outlive a render, so each test would otherwise start from the
// choices of the one before.
afterEach(() => {
  setAppLanguage("system");
  localStorage.clear();
});

test("the arrow keys choose a theme at once, and the group is one stop of the Tab key", async () => {
  await renderThemed(<AppearanceSettings />);
  await page.getByTestId("theme-option-system").click();
  await userEvent.keyboard("{ArrowLeft}");
  await expect.element(page.getByRole("radio", { name: "Dark", checked: true })).toHaveFocus();
  expect(readThemePreference()).toBe("dark");
  // The theme is already stored, so it leaves nothing to apply.
  await expect.element(apply).toHaveAttribute("aria-disabled", "true");
  // Tab has to leave the group and reach the control styles, not the next theme card.
  await userEvent.keyboard("{ArrowRight}{Tab}");
  await expect.element(page.getByTestId("control-style-glass")).toHaveFocus();
});

test("language, font and size show only in the preview until they are applied", async () => {
  await loadOtherLanguages();
  await renderThemed(<AppearanceSettings />);
  await page.getByTestId("language-option-ja").click();
  await page.getByTestId("font-option-lora").click();
  await slider.click();
  // The size starts at medium and large is the last of three, so the second press has nowhere
  // further to go.
  await userEvent.keyboard("{ArrowRight}{ArrowRight}");
  const heading = page.getByText("Loose thoughts");
  await expect.element(heading).toHaveStyle({ fontSize: "22.5px", lineHeight: "28px" });
  await expect.poll(() => getComputedStyle(heading.element()).fontFamily).toMatch(/^Lora_600/);
  await expect.element(page.getByTestId("language-option-system")).toHaveTextContent("In use");
  // A function, so that the stored values are read afresh before and after Apply.
  const stored = () => [readLanguagePreference(), readFontPreference(), readTextSizePreference()];
  expect(stored()).toEqual(["system", "system", "medium"]);

  await apply.click();
  expect(stored()).toEqual(["ja", "lora", "large"]);
  // The preview text was found by its English words, which go once Japanese is applied.
  await expect.element(heading).not.toBeInTheDocument();
  await expect.element(apply).toHaveAttribute("aria-disabled", "true");
});

test("the font list opens at the applied font", async () => {
  // Stored before rendering, because the list fixes its opening place on the first render.
  writeFontPreference("lora");
  await renderThemed(<AppearanceSettings />);
  expect(page.getByTestId("font-options").element().scrollLeft).toBe(224);
});

test("an owner is given the action in place of the button, and it applies the latest choice", async () => {
  const report = vi.fn<(action: SettingsAction | null) => void>();
  const view = await renderThemed(<AppearanceSettings embedded onActionChange={report} />);
  await slider.click({ position: { x: 8, y: 24 } });
  await expect.element(slider).toHaveAttribute("aria-valuetext", "Small");
  await expect.element(apply).not.toBeInTheDocument();
  // The first report was made while nothing was pending. Calling its `apply` must still store
  // "small", which shows that an owner may keep an old action.
  report.mock.calls[0]?.[0]?.apply();
  expect(readTextSizePreference()).toBe("small");
  // The reports are clean at the start, pending after the click and clean again after applying;
  // unmounting then adds the null.
  await expect.poll(() => report.mock.calls.length).toBe(3);
  await view.unmount();
  expect(report.mock.calls.map(([action]) => action?.dirty ?? null)).toEqual([false, true, false, null]);
});
