/*
 * Checks the card's place above the keyboard, its ways out and what it does to the focus. Haptics
 * and keyboard are replaced by fakes, so a test can set the keyboard's height and read which cues
 * were given. The card never closes itself here, which lets one test cancel several times and then
 * confirm.
 */
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { fakeHaptics } from "@/platform/fakes/haptics";
import { fakeKeyboard } from "@/platform/fakes/keyboard";
import { offerBack } from "@/platform/routing/back";
import { renderThemed } from "@/testing/render";
import { ConfirmCard } from "./ConfirmCard";

vi.mock("@/platform/input/haptics", () => import("@/platform/fakes/haptics"));
vi.mock("@/platform/keyboard/keyboard", () => import("@/platform/fakes/keyboard"));

test("it stands on the keyboard, cancels silently in three ways, and confirms after a warning", async () => {
  const onCancel = vi.fn();
  // Returns a copy of the cues given so far, which shows that the warning came before the call and
  // not after it.
  const onConfirm = vi.fn(() => [...fakeHaptics.cues]);
  await renderThemed(
    <ConfirmCard title="Delete?" confirmLabel="Delete" onConfirm={onConfirm} onCancel={onCancel} />,
  );
  await expect.element(page.getByTestId("confirm-card")).toHaveStyle({ bottom: "12px" });
  // Only 100 pixels stay free. With 12 kept above and below, the card is limited to 76 and its top
  // lies at 12.
  fakeKeyboard.show(innerHeight - 100);
  await expect.poll(() => page.getByTestId("confirm-card").element().getBoundingClientRect().top).toBe(12);
  fakeKeyboard.show(300);
  await expect.element(page.getByTestId("confirm-card")).toHaveStyle({ bottom: "312px" });

  await page.getByTestId("confirm-card-scrim").click({ position: { x: 5, y: 5 } });
  await page.getByTestId("confirm-card-close").click();
  await userEvent.keyboard("{Escape}");
  // `offerBack` runs before the count is read, so a cancel caused by Back would make it 4.
  expect([offerBack(), onCancel.mock.calls.length]).toEqual([false, 3]);
  await page.getByTestId("confirm-card-confirm").click();
  expect(onConfirm.mock.results).toMatchObject([{ value: ["warning"] }]);
});

test.each([
  ["touch", true],
  ["mouse", false],
])("opened by %s, it leaves the focus in a text field: %s", async (pointerType, keeps) => {
  const field = <input aria-label="Note" />;
  const screen = await renderThemed(<div>{field}</div>);
  await page.getByLabelText("Note").click();
  // The card reads the kind of input once, when it mounts, so the pointer event has to come before
  // the rerender that adds it.
  screen.container.dispatchEvent(new PointerEvent("pointerdown", { bubbles: true, pointerType }));
  await screen.rerender(
    <div>
      {field}
      <ConfirmCard title="Delete?" confirmLabel="Delete" onConfirm={() => {}} onCancel={() => {}} />
    </div>,
  );
  expect(document.activeElement?.tagName === "INPUT").toBe(keeps);
  // The field is the same element throughout, so whether the focus stayed or was taken away, it
  // must be there once the card has gone.
  await screen.rerender(<div>{field}</div>);
  await expect.element(page.getByLabelText("Note")).toHaveFocus();
});
