/*
 * Pins down how the colour functions treat the texts that they recognise, and what becomes of
 * those that they don't.
 */
import { expect, test } from "vitest";
import { mixOpaque, opaqueColor, withAlpha } from "./color";

// Channels of an rgb() text keep their digits, so 007 and 300 pass through. An unrecognised text
// without a parenthesis comes back unchanged.
test.each([
  ["#FF7669", "rgba(255, 118, 105, 0.5)", "rgb(255, 118, 105)"],
  ["#ff7669", "rgba(255, 118, 105, 0.5)", "rgb(255, 118, 105)"],
  ["rgba(255, 255, 255, 0.12)", "rgba(255, 255, 255, 0.5)", "rgb(255, 255, 255)"],
  ["rgb( 007 ,300,1 )", "rgba(007, 300, 1, 0.5)", "rgb(007, 300, 1)"],
  ["rgb(10%, 0, 0)", "rgba(10%, 0, 0, 0.5)", "rgba(10%, 0, 0, 1)"],
  ["hsl(1, 2%, 3%)", "hsl(1, 2%, 3%, 0.5)", "hsl(1, 2%, 3%, 1)"],
  ["transparent", "transparent", "transparent"],
  ["#FFF", "#FFF", "#FFF"],
  ["#FFFFFF80", "#FFFFFF80", "#FFFFFF80"],
])("%s with half alpha is %s, and without any %s", (color, half, opaque) => {
  expect([withAlpha(color, 0.5), opaqueColor(color)]).toEqual([half, opaque]);
});

// Black mixed by -0.5 gives -127.5, which Math.round takes up to -127. "red" counts as black.
test.each([
  ["#000000", 0.5, "rgb(128, 128, 128)"],
  ["#000000", 1.5, "rgb(383, 383, 383)"],
  ["#000000", -0.5, "rgb(-127, -127, -127)"],
  ["rgba(1, 2, 3, 0.1)", 0, "rgb(1, 2, 3)"],
  ["red", 0.2, "rgb(51, 51, 51)"],
])("%s mixed with white by %d is %s", (color, amount, mixed) => {
  expect(mixOpaque(color, "#FFFFFF", amount)).toBe(mixed);
});
