import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { showAlert } from "@/platform/alert";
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
  showAlert("Saved");
  await expect.element(page.getByRole("alertdialog", { name: "Delete?" })).toHaveFocus();
  expect(document.getElementById("app")?.inert).toBe(true);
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
  showAlert("Rename?", undefined, [{ text: "Rename", onPress: () => field.focus() }]);
  await page.getByRole("button", { name: "Rename" }).click();
  await expect.element(field).toHaveFocus();
});
