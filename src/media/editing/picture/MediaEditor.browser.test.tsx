/*
 * Renders the picture editor in a browser and checks what becomes of the caption on leaving. The
 * photo comes with "Dusk" against a first caption of "Dawn", so the caption counts as changed from
 * the start, and `keepsCaption` decides whether leaving has to ask about it.
 */
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { Asset } from "@/repositories/client";
import { renderWithHosts } from "@/testing/render";
import { MediaEditor } from "./MediaEditor";

const photo = { id: "photo", kind: "image", mimeType: "image/png", storageKey: "m-photo" } as Asset;

test("asks before a sent photo's new caption is dropped, and finishes what is being saved", async () => {
  const onCancel = vi.fn();
  // Never settles, which holds the editor in the middle of saving for the rest of the test.
  const onDone = vi.fn(() => new Promise<void>(() => {}));
  await renderWithHosts(
    <MediaEditor
      asset={{ ...photo, caption: "Dusk" }}
      keepsCaption={false}
      firstCaption="Dawn"
      onCaptionChange={() => {}}
      {...{ onCancel, onDone }}
    />,
  );
  // Both ways out must ask, and answering Cancel keeps the editor open for the next one.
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
  // Done was called once, with null, and Escape during the saving didn't cancel.
  expect([onDone.mock.calls, onCancel.mock.calls]).toEqual([[[null]], []]);
});

test.each([
  ["takes a sent photo's caption back to what it was", false, [["Dawn"]]],
  ["lets a waiting photo's caption stay, where nothing else was changed", true, []],
])("leaving the editor %s", async (_, keepsCaption, changes) => {
  const [onCancel, onCaptionChange] = [vi.fn(), vi.fn()];
  await renderWithHosts(
    <MediaEditor
      asset={{ ...photo, caption: "Dusk" }}
      firstCaption="Dawn"
      onDone={async () => {}}
      {...{ keepsCaption, onCaptionChange, onCancel }}
    />,
  );
  await userEvent.keyboard("{Escape}");
  // Only the sent photo raises the question; the waiting one leaves straight away.
  if (!keepsCaption) await page.getByRole("button", { name: "Discard" }).click();
  await expect.poll(() => onCancel.mock.calls).toHaveLength(1);
  expect(onCaptionChange.mock.calls).toEqual(changes);
});
