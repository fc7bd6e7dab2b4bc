/*
 * Runs the reveal in a browser around a screen of one button, and follows it by two measures:
 * where the card's top is and whether the screen is inert. Most expectations poll, because the
 * card takes time to move.
 */
import { useRef } from "react";
import { flushSync } from "react-dom";
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { pressBack } from "@/platform/routing/back";
import { renderThemed } from "@/testing/render";
import { ContextReveal } from "./ContextReveal";
import { useRevealController } from "./useRevealController";

/**
 * "Calendar" lies on the card, opens the reveal and gets the focus back; "Day" lies behind it and
 * closes through `closeThen`.
 */
function Screen({ contentHeight = 300, enabled = true, afterClose = () => {} }) {
  const controller = useRevealController(enabled);
  const opener = useRef<HTMLButtonElement>(null);
  return (
    <ContextReveal
      controller={controller}
      contextId="home"
      heading="Activity"
      contentHeight={contentHeight}
      returnFocusRef={opener}
      testID="reveal"
      revealed={
        <button type="button" onClick={() => controller.closeThen(afterClose)}>
          Day
        </button>
      }
    >
      <button type="button" ref={opener} onClick={controller.requestOpen}>
        Calendar
      </button>
    </ContextReveal>
  );
}

const opener = page.getByText("Calendar");
const covered = () => opener.element().closest("[inert]") !== null;
// Not rounded: just before its end the card hasn't opened yet, and Back then frees the screen at once.
const cardTop = () => page.getByTestId("reveal-foreground").element().getBoundingClientRect().top;

test("it uncovers its content, and an action runs only after the closing, with the focus given back", async () => {
  // The mock returns the card's top at the moment it runs, so the 0 expected below proves that the
  // card was back in place by then.
  const afterClose = vi.fn(cardTop);
  await renderThemed(<Screen afterClose={afterClose} />);
  await opener.click();
  // The content's 300 and the `spacing.sm` that `ContextReveal` adds.
  await expect.poll(cardTop).toBe(308);
  expect(covered()).toBe(true);
  await expect.element(page.getByRole("heading", { name: "Activity" })).toHaveFocus();

  await page.getByText("Day").click();
  await expect.element(opener).toHaveFocus();
  expect(afterClose.mock.results).toEqual([{ type: "return", value: 0 }]);
});

test("a key that is pressed while it closes finds the screen in its place", async () => {
  await renderThemed(<Screen />);
  await opener.click();
  await expect.poll(cardTop).toBe(308);
  // Flushed, so that the listener for keys, which is there only during the closing, is attached
  // before the key is sent.
  flushSync(pressBack);
  expect(covered()).toBe(true);
  document.body.dispatchEvent(new KeyboardEvent("keydown", { key: "x", bubbles: true }));
  // Read without polling: the key's handler settles the controller in a `flushSync` of its own.
  expect(covered()).toBe(false);
  await expect.element(opener).toHaveFocus();
  expect(cardTop()).toBe(0);
});

test("it closes when it stops being enabled", async () => {
  const { rerender } = await renderThemed(<Screen />);
  await opener.click();
  await expect.poll(cardTop).toBe(308);
  await rerender(<Screen enabled={false} />);
  await expect.poll(covered).toBe(false);
});

// At a height of 0 the surface is never told to open and so reports no close; `ContextReveal` then
// has to settle the controller itself.
test.each([0, 300])(
  "Back frees the screen before the surface has opened, at a height of %i",
  async (height) => {
    await renderThemed(<Screen contentHeight={height} />);
    // A direct click and a poll at every millisecond let Back come before the card has come to
    // rest.
    (opener.element() as HTMLElement).click();
    await expect.poll(covered, { interval: 1 }).toBe(true);
    pressBack();
    await expect.poll(covered).toBe(false);
  },
);
