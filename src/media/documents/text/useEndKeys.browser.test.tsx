/*
 * Presses End and Home in a real browser on a list whose guessed row height is mostly wrong, and
 * waits for the scroll position to settle at the true ends.
 */
import { useRef } from "react";
import { VList, type VListHandle } from "virtua";
import { expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { render } from "vitest-browser-react";
import { useEndKeys } from "./useEndKeys";

/**
 * Heights from 40 to 439 pixels in a fixed, uneven order, against a guess of 100.
 */
const ROWS = Array.from({ length: 300 }, (_, row) => 40 + ((row * 97) % 400));

function Rows() {
  const list = useRef<VListHandle>(null);
  const keys = useEndKeys(list, ROWS.length - 1);
  return (
    <VList
      ref={list}
      data={ROWS}
      itemSize={100}
      style={{ height: 500 }}
      tabIndex={0}
      role="document"
      {...keys}
    >
      {(height, row) => (
        <div key={row} style={{ height }}>
          {row === ROWS.length - 1 && "last row"}
        </div>
      )}
    </VList>
  );
}

test("End and Home reach the ends of a list whose rows were never measured", async () => {
  const screen = await render(<Rows />);
  const box = screen.getByRole("document").element() as HTMLElement;
  // Key events go to the focused element.
  box.focus();
  await userEvent.keyboard("{End}");
  await expect.poll(() => box.textContent).toContain("last row");
  // The distance left to the bottom, rounded because scroll positions can be fractions.
  await expect.poll(() => Math.round(box.scrollHeight - box.clientHeight - box.scrollTop)).toBe(0);
  await userEvent.keyboard("{Home}");
  await expect.poll(() => box.scrollTop).toBe(0);
});
