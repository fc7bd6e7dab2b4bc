/*
 * Compares the roles of both themes, order included, and the form of their colours.
 */
import { expect, test } from "vitest";
import { darkTheme, lightTheme } from "./theme";

test("both modes have the same 53 roles, each in a form that the colour functions read", () => {
  expect(Object.keys(lightTheme.colors)).toHaveLength(53);
  expect(Object.keys(darkTheme.colors)).toEqual(Object.keys(lightTheme.colors));
  for (const { colors } of [lightTheme, darkTheme]) {
    // Stricter than the colour functions: hex digits must be capitals, and one space follows each
    // comma.
    const others = Object.entries(colors).filter(
      ([, color]) => !/^(#[\dA-F]{6}|rgba\((\d+, ){3}[\d.]+\))$/.test(color),
    );
    expect(others.map(([role]) => role)).toEqual(["fieldInset"]);
  }
});
