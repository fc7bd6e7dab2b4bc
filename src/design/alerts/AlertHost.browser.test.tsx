/*
 * Checks where the focus and the keys go while a dialog is up: into the dialog, round inside it,
 * and back to the field behind once the last one has closed. The dialogs are raised through the
 * platform's functions, as any caller would do it.
 */
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { holdScreen, showAlert } from "@/platform/alert";
import { renderWithHosts } from "@/testing/render";

test("alerts take turns, hold the focus, and give it back", async () => {
  const onCancel = vi.fn();
  await renderWithHosts(<input />);
  const field = page.getByRole("textbox");
  await field.click();
  showAlert("Delete?", "For good.", [
    { text: "Cancel", style: "cancel", onPress: onCancel },
    { text: "Delete" },
  ]);
  // Raised while the first is still open, so it has to wait. It names no buttons, and the "OK"
  // pressed below is the one that the host adds.
  showAlert("Saved");
  await expect.element(page.getByRole("alertdialog", { name: "Delete?" })).toHaveFocus();
  expect(document.getElementById("app")?.inert).toBe(true);
  // From the dialog itself, three steps reach Cancel, Delete and, going round, Cancel again.
  await userEvent.keyboard("{Tab}{Tab}{Tab}");
  await expect.element(page.getByRole("button", { name: "Cancel" })).toHaveFocus();
  await userEvent.keyboard("{Escape}");
  expect(onCancel).toHaveBeenCalledOnce();
  await page.getByRole("button", { name: "OK" }).click();
  await expect.element(field).toHaveFocus();
});

test("a button may focus a field of the screen behind", async () => {
  await renderWithHosts(<input />);
  const field = page.getByRole("textbox").element() as HTMLElement;
  // An inert field ignores `focus()`, so this works only if the screen is released before the
  // callback runs.
  showAlert("Rename?", undefined, [{ text: "Rename", onPress: () => field.focus() }]);
  await page.getByRole("button", { name: "Rename" }).click();
  await expect.element(field).toHaveFocus();
});

test("while the screen is held nothing can be typed, and no key or button ends that", async () => {
  await renderWithHosts(<input />);
  const field = page.getByRole("textbox");
  await field.click();
  const { end } = holdScreen("Restoring…");
  const held = page.getByRole("alertdialog", { name: "Restoring…" });
  await expect.element(held).toHaveFocus();
  // The letters would end up in the field if it still had the focus; its empty value at the end
  // shows that they didn't.
  await userEvent.keyboard("{Escape}lost{Enter}");
  expect([held.getByRole("button").all().length, held.query() === null]).toEqual([0, false]);
  end();
  await expect.element(field).toHaveFocus();
  await expect.element(field).toHaveValue("");
});
