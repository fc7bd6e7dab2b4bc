/*
 * Checks the controls in a real browser, because sizes, outlines and computed styles need layout
 * and stylesheets. The tests render through `renderThemed`, and most then look up buttons by
 * accessible name. A lookup must match exactly one button, so labels within one render have to
 * differ.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { writeControlStylePreference } from "@/strings/preferences";
import { renderThemed } from "@/testing/render";
import { MaterialSymbol } from "../icons/MaterialSymbol";
import { MATERIAL_SYMBOL_PATHS, type SymbolName } from "../icons/symbolPaths";
import { NativeGlassMenu } from "../menus/NativeGlassMenu";
import { lightTheme } from "../theme/theme";
import { Fab } from "./Fab";
import { NativeGlassButton } from "./NativeGlassButton";

const button = (name: string) => page.getByRole("button", { name }).element();
const sideOf = (element: Element | null) => element?.getBoundingClientRect().width;

test("every glyph has an outline that fits its grid", async () => {
  const names = Object.keys(MATERIAL_SYMBOL_PATHS) as SymbolName[];
  const { container } = await renderThemed(names.map((name) => <MaterialSymbol key={name} name={name} />));
  const fitting = [...container.querySelectorAll("svg")].filter((svg) => {
    const { x, y, width, height } = svg.getBBox();
    const grid = svg.viewBox.baseVal.width;
    // In a grid of 24, for example, the longer side must exceed 12 and the outline must stay
    // between -1 and 25. An empty path has a box of zeros and fails the first condition.
    return (
      Math.max(width, height) > grid / 2 && Math.min(x, y) > -1 && Math.max(x + width, y + height) < grid + 1
    );
  });
  // Comparing with the number of names also catches a symbol that rendered no `svg` at all.
  expect(fitting).toHaveLength(names.length);
});

test("a composer button is a 38 disc in a 44 box, and shrinks while pressed", async () => {
  await renderThemed(<NativeGlassButton symbol="forward" size="composer" label="Next" onPress={() => {}} />);
  const box = button("Next");
  const glyph = box.querySelector('[data-symbol="arrow_forward"]');
  expect([box, box.firstElementChild, glyph].map(sideOf)).toEqual([44, 38, 20]);
  // Tab focuses the button, and `{Space>}` keeps the key down so that the pressed look lasts.
  await userEvent.keyboard("{Tab}{Space>}");
  // This expectation retries, which gives a transition time to end.
  await expect.element(box).toHaveStyle({ opacity: "0.78", scale: "0.9" });
  await userEvent.keyboard("{/Space}");
});

test("a titled button shows no glyph, and disabled buttons are dimmed and deaf", async () => {
  const onPress = vi.fn();
  await renderThemed(
    <>
      <NativeGlassButton symbol="save" title="Done" label="Done" disabled onPress={onPress} />
      <Fab accessibilityLabel="Create" disabled onPress={onPress} />
    </>,
  );
  const buttons = [button("Done"), button("Create")];
  // The button was given a symbol too, but the title wins.
  expect(button("Done").querySelector("svg")).toBeNull();
  expect(buttons.map((element) => getComputedStyle(element).opacity)).toEqual(["0.72", "0.45"]);
  // Without `force` the click would wait for the button to become enabled and time out.
  for (const element of buttons) await userEvent.click(element, { force: true });
  expect(onPress).not.toHaveBeenCalled();
});

test("a menu button on a tinted plate draws its glyph in the colour for text on the accent", async () => {
  writeControlStylePreference("tinted");
  // Registered before rendering, so the preference is set back even when an expectation fails.
  onTestFinished(() => writeControlStylePreference("glass"));
  const menu = { actions: [], onAction() {} };
  await renderThemed(
    <>
      <NativeGlassMenu {...menu} label="On its plate" />
      <NativeGlassMenu {...menu} label="On a pill" appearance="plain" inPill />
      <NativeGlassMenu {...menu} label="Bare" appearance="plain" />
    </>,
  );
  const fillOf = (name: string) => button(name).querySelector("path")?.getAttribute("fill");
  const { textOnAccent, accent } = lightTheme.colors;
  // The bare button has neither a plate nor a pill behind it, so it keeps the accent itself.
  expect(["On its plate", "On a pill", "Bare"].map(fillOf)).toEqual([textOnAccent, textOnAccent, accent]);
});
