/*
 * Runs the sheet in a browser over a test database, with a fake in place of the platform keyboard.
 * `show` renders it for a new conversation, or for an id that has none, and returns the owner's
 * mocks with ways to read the stored avatar and to wait for the close. The tests work the controls
 * by test id, and those about saving compare what reached the database with what reached
 * `onRename`.
 */
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { openComposerDraftStore } from "@/drafts/openDraftStore";
import { fakeKeyboard } from "@/platform/fakes/keyboard";
import { NotebookContext } from "@/shell/DatabaseProvider";
import { openRemoteDatabase } from "@/testing/remoteDatabase";
import { renderWithHosts } from "@/testing/render";
import { CustomizeConversationSheet } from "./CustomizeConversationSheet";

// Vitest hoists this above the imports, so the sheet gets the same fake that the tests drive
// through `fakeKeyboard`.
vi.mock("@/platform/keyboard/keyboard", () => import("@/platform/fakes/keyboard"));

const control = (name: string) => page.getByTestId(`customize-${name}`);

async function show({ color, exists = true }: { color?: string; exists?: boolean } = {}) {
  fakeKeyboard.reset();
  const { db } = await openRemoteDatabase();
  // No conversation has the id "gone", which is what makes storing an avatar for it fail.
  const id = exists ? (await db.conversations.createConversation({ title: "Lisbon" })).id : "gone";
  if (color) await db.plan.setAvatarColor(id, color);
  const owner = { onRename: vi.fn(async (_: string) => {}), onClose: vi.fn() };
  await renderWithHosts(
    <NotebookContext value={{ db, composerDrafts: await openComposerDraftStore(db, { onError() {} }) }}>
      <CustomizeConversationSheet conversationId={id} title="Lisbon" {...owner} />
    </NotebookContext>,
  );
  return {
    ...owner,
    storedAvatar: () => db.plan.avatar(id),
    // Polls, because the panel plays its exit before it calls `onClose`.
    closed: () => expect.poll(() => owner.onClose.mock.calls.length).toBe(1),
  };
}

test("closing discards what was chosen, once however often it is asked for", async () => {
  const sheet = await show();
  // Trimmed, this is the title it already has, so there is nothing to save and no Save button.
  await control("title").fill("  Lisbon ");
  await expect.element(control("save")).not.toBeInTheDocument();
  await control("color-ink").click();
  // The second Escape asks again for a close that is already under way; `onClose` must still be
  // called just once.
  await userEvent.keyboard("{Escape}{Escape}");
  await sheet.closed();
  expect([await sheet.storedAvatar(), sheet.onRename.mock.calls]).toEqual([null, []]);
});

test("a colour from the grid and a trimmed title are saved together", async () => {
  const sheet = await show();
  await control("color-custom").click();
  // The grid's test ids end in the hex value without its "#", so this picks #e52e2e.
  await control("color-custom-e52e2e").click();
  await expect.element(control("color-custom")).toHaveAttribute("aria-pressed", "true");
  await control("title").fill(" Porto ");
  // Enter saves here because the fake keyboard is not up; with it up, Enter would only dismiss it.
  await userEvent.keyboard("{Enter}");
  await sheet.closed();
  expect(await sheet.storedAvatar()).toEqual({ kind: "color", color: "#e52e2e" });
  expect(sheet.onRename.mock.calls).toEqual([["Porto"]]);
});

test("the stored avatar is shown as chosen, and can be removed", async () => {
  const sheet = await show({ color: "#123456" });
  // #123456 is none of the preset colours, so the custom swatch is the one marked.
  await expect.element(control("color-custom")).toHaveAttribute("aria-pressed", "true");
  await control("remove").click();
  await expect.element(control("remove")).not.toBeInTheDocument();
  await control("save").click();
  await sheet.closed();
  expect([await sheet.storedAvatar(), sheet.onRename.mock.calls]).toEqual([null, []]);
});

test("when only the rename fails, the alert names that, and a second Save makes up for it", async () => {
  const sheet = await show();
  // Rejects the first call only, so the second Save goes through.
  sheet.onRename.mockRejectedValueOnce(new Error("disk"));
  await control("color-marker").click();
  await control("title").fill("Porto");
  await control("save").click();
  const alert = page.getByRole("alertdialog");
  await expect.element(alert).toHaveTextContent("Couldn’t rename the conversation");
  await expect.element(alert).not.toHaveTextContent("Nothing was changed");
  // The avatar is written before the rename and stays stored when the rename fails.
  expect(await sheet.storedAvatar()).toEqual({ kind: "color", color: "marker" });
  await alert.getByRole("button").click();
  await control("save").click();
  await sheet.closed();
});

test("a refused avatar stops the save before the rename", async () => {
  const sheet = await show({ exists: false });
  await control("color-marker").click();
  await control("title").fill("Porto");
  await control("save").click();
  await expect.element(page.getByRole("alertdialog")).toHaveTextContent("Nothing was changed");
  await page.getByRole("alertdialog").getByRole("button").click();
  // The rename was never tried, and the panel stays open for another attempt.
  expect([sheet.onRename.mock.calls, sheet.onClose.mock.calls]).toEqual([[], []]);
});

test("the panel floats above the keyboard", async () => {
  await show();
  fakeKeyboard.show(300);
  // The keyboard's 300 and a gap of 8 make 308.
  await expect.poll(() => innerHeight - control("sheet").element().getBoundingClientRect().bottom).toBe(308);
});
