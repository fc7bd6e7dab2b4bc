/*
 * Checks when the focus ring is drawn by reading the outline of whichever element has the focus.
 */
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderThemed } from "@/testing/render";
import { Pressable } from "./Pressable";

test("the focus ring shows after a key that moves, but not after a press that follows on typing", async () => {
  const next = page.getByRole("button", { name: "Next" });
  await renderThemed(
    <>
      <input aria-label="Note" />
      <Pressable onPress={() => next.element().focus()}>Go on</Pressable>
      <Pressable>Next</Pressable>
      <Pressable>Last</Pressable>
    </>,
  );
  const ring = () => getComputedStyle(document.activeElement as Element).outlineWidth;
  await page.getByLabelText("Note").click();
  // Typing makes the keyboard the latest input before the click, whose handler then moves the
  // focus by script.
  await userEvent.keyboard("x");
  await page.getByRole("button", { name: "Go on" }).click();
  await expect.element(next).toHaveFocus();
  expect(ring()).toBe("0px");
  // Moves from Next to Last, which must show the ring.
  await userEvent.keyboard("{Tab}");
  expect(ring()).toBe("2px");
});
