/*
 * Checks how `css` turns fragments into a style for React: merge order, transforms as text, and
 * font families.
 */
import { expect, test } from "vitest";
import { css } from "./css";
import { pressedMorph } from "./press";

test("later fragments win and absent ones are skipped", () => {
  // `top` survives because a later fragment replaces only the properties it names.
  expect(css({ opacity: 0.5, top: 1 }, false, undefined, { opacity: 1 })).toEqual({ opacity: 1, top: 1 });
});

test("a transform list becomes text, and one that changes nothing is dropped", () => {
  expect(css(pressedMorph(true))).toEqual({ opacity: 0.78, transform: "scale(0.97)" });
  // Unpressed, the scale is 1, which leaves no step to write.
  expect(css(pressedMorph(false))).toEqual({ opacity: 1 });
  expect(css({ transform: [{ translateY: -4 }, { rotate: 90 }] }).transform).toBe(
    "translateY(-4px) rotate(90deg)",
  );
});

test("a family without a weight doesn't inherit one, and a generic family stays unquoted", () => {
  // The pattern fixes only the start, so the fallback families may change.
  expect(css({ fontFamily: "Lora_600SemiBold" })).toEqual({
    fontFamily: expect.stringMatching(/^"Lora_600SemiBold", /),
    fontWeight: "normal",
  });
  expect(css({ fontFamily: "serif", fontWeight: "600" })).toEqual({
    fontFamily: expect.stringMatching(/^serif, /),
    fontWeight: "600",
  });
});
