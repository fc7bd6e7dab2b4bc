/*
 * Checks the height that the spacer's `calc` gives in a browser: 300 - 26 + 40 = 314, while a tuck
 * of 400 is floored at 0 before the 40 is added.
 */
import { expect, test, vi } from "vitest";
import { page } from "vitest/browser";
import { fakeKeyboard } from "@/platform/fakes/keyboard";
import { renderThemed } from "@/testing/render";
import { KeyboardSpacer } from "./KeyboardSpacer";

vi.mock("@/platform/keyboard/keyboard", () => import("@/platform/fakes/keyboard"));

test.each([
  { tracked: true, tuck: 26, height: 314 },
  { tracked: true, tuck: 400, height: 40 },
  { tracked: false, tuck: 26, height: 40 },
])(
  "under a keyboard of 300 (tracked: $tracked), less $tuck and plus 40, it is $height high",
  async ({ tracked, tuck, height }) => {
    // Set before the render, because the spacer asks whether the keyboard is tracked only when its
    // layout effect runs.
    fakeKeyboard.reset({ tracked });
    await renderThemed(<KeyboardSpacer tuck={tuck} extra={40} />);
    const spacer = page.getByTestId("keyboard-spacer").element();
    expect(spacer.clientHeight).toBe(40);
    fakeKeyboard.show(300);
    expect(spacer.clientHeight).toBe(height);
  },
);
