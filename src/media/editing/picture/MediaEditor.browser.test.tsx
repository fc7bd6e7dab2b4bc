import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { Asset } from "@/repositories/client";
import { renderWithHosts } from "@/testing/render";
import { MediaEditor } from "./MediaEditor";

test("asks before a sent photo's new caption is dropped, and finishes what is being saved", async () => {
  const onCancel = vi.fn();
  const onDone = vi.fn(() => new Promise<void>(() => {}));
  const asset = { id: "photo", kind: "image", mimeType: "image/png", storageKey: "m-photo" } as Asset;
  const editor = (caption: string) => (
    <MediaEditor
      asset={{ ...asset, caption }}
      keepsCaption={false}
      onCaptionChange={() => {}}
      {...{ onCancel, onDone }}
    />
  );
  const { rerender } = await renderWithHosts(editor("Dawn"));
  await rerender(editor("Dusk"));
  for (const leave of [
    () => userEvent.keyboard("{Escape}"),
    () => page.getByTestId("media-editor-cancel").click(),
  ]) {
    await leave();
    await page.getByRole("alertdialog").getByRole("button", { name: "Cancel" }).click();
  }
  await page.getByTestId("media-editor-done").click();
  await userEvent.keyboard("{Escape}");
  await expect.element(page.getByRole("alertdialog")).not.toBeInTheDocument();
  await expect.element(page.getByTestId("media-editor")).toBeVisible();
  expect([onDone.mock.calls, onCancel.mock.calls]).toEqual([[[null]], []]);
});
