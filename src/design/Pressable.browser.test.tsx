/*
 * Drives the button in a real browser and checks which callbacks run, how often and in what order.
 * Clicks and keys come from the browser tools, while touches are hand-made pointer events on a
 * fake clock, because a long press has to be stopped at an exact millisecond. `heldButton` leaves
 * a finger down on a recording button, and the tests after it decide how that press ends.
 */
import { afterEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderThemed } from "@/testing/render";
import { Pressable } from "./Pressable";

const button = (name: string) => page.getByRole("button", { name, exact: true });

/**
 * Nothing follows by itself from an event made here: a whole tap takes `pointerdown`, `pointerup`
 * and `click`, each sent by the test. `detail: 1` is the click count of a real tap, where a click
 * from the keyboard has 0.
 */
function finger(type: string, target: Element, clientY = 0) {
  const init = { bubbles: true, cancelable: true, isPrimary: true, pointerType: "touch", clientY, detail: 1 };
  target.dispatchEvent(new PointerEvent(type, init));
}

afterEach(() => void vi.useRealTimers());

test.each(["button", "div"] as const)(
  "a %s takes a click, Enter and Space, and none while disabled",
  async (as) => {
    const onPress = vi.fn();
    const view = (disabled: boolean) => (
      <Pressable as={as} onPress={onPress} disabled={disabled}>
        Go
      </Pressable>
    );
    const screen = await renderThemed(view(false));
    await button("Go").click();
    // The keys go to whatever has the focus, which the click has left on the control. One click,
    // Enter and Space make the three calls.
    await userEvent.keyboard("{Enter} ");
    expect(onPress).toHaveBeenCalledTimes(3);

    await screen.rerender(view(true));
    await expect.element(button("Go")).toBeDisabled();
    // `force` skips the wait for an enabled element, which would otherwise never end here.
    await button("Go").click({ force: true });
    await userEvent.keyboard("{Enter} ");
    expect(onPress).toHaveBeenCalledTimes(3);
  },
);

test("a text field keeps its focus, also when the control is disabled", async () => {
  await renderThemed(
    <>
      <input aria-label="Field" />
      <Pressable>Go</Pressable>
      <Pressable disabled>Off</Pressable>
    </>,
  );
  const field = page.getByRole("textbox");
  await field.click();
  await button("Go").click();
  await button("Off").click({ force: true });
  await expect.element(field).toHaveFocus();
});

test("the innermost pressable takes a press; a right click and the menu keys find whoever has a menu", async () => {
  const calls: string[] = [];
  await renderThemed(
    <Pressable
      as="div"
      label="Bubble"
      onPress={() => calls.push("bubble")}
      onLongPress={() => calls.push("menu")}
    >
      <Pressable onPress={() => calls.push("tile")}>Tile</Pressable>
    </Pressable>,
  );
  await button("Tile").click();
  await button("Tile").click({ button: "right" });
  // Menu keys act on the focused element, so the focus has to be on the outer control first.
  button("Bubble").element().focus();
  await userEvent.keyboard("{Shift>}{F10}{/Shift}{ContextMenu}");
  // The left click stops at the tile. The tile has no long press, so the right click goes on to
  // the bubble; the two key presses give the last two entries.
  expect(calls).toEqual(["tile", "menu", "menu", "menu"]);
});

async function heldButton() {
  const calls: string[] = [];
  const record = (name: string) => () => void calls.push(name);
  const screen = await renderThemed(
    <Pressable
      delayLongPress={350}
      onPress={record("press")}
      onPressIn={record("in")}
      onPressOut={record("out")}
      onLongPress={record("long")}
    >
      Go
    </Pressable>,
  );
  const element = button("Go").element();
  // Faked only after the render, which needs real time. From here the 350 ms pass only as a test
  // advances them.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  finger("pointerdown", element);
  return { calls, element, screen };
}

test("a held finger dims the control, gives one long press and no press", async () => {
  const { calls, element } = await heldButton();
  expect(getComputedStyle(element).opacity).toBe("0.78");
  vi.advanceTimersByTime(349);
  expect(calls).toEqual(["in"]);
  vi.advanceTimersByTime(1);
  // A touch browser may send this during a long hold, and it must not count as a second long
  // press.
  finger("contextmenu", element);
  vi.advanceTimersByTime(5000);
  finger("pointerup", element);
  finger("click", element);
  expect(calls).toEqual(["in", "long", "out"]);
  expect(getComputedStyle(element).opacity).toBe("1");

  finger("pointerdown", element);
  finger("pointerup", element);
  finger("click", element);
  // The first hold left three entries, so the slice shows only the short tap, which must press
  // again as usual.
  expect(calls.slice(3)).toEqual(["in", "out", "press"]);
});

test.each(["pointercancel", "pointermove", "unmount"])(
  "%s ends a press before it gets long",
  async (cause) => {
    const { calls, element, screen } = await heldButton();
    if (cause === "unmount") await screen.unmount();
    else finger(cause, element, 11);
    // Far beyond the 350 ms, so a timer that outlived the press would add "long" to the list.
    vi.advanceTimersByTime(1000);
    expect(calls).toEqual(["in", "out"]);
  },
);
