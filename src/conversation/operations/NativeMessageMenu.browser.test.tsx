/*
 * Opens the sheet through its handle, as the app does, and follows the focus and the reported
 * choices in a real browser.
 */
import { createRef } from "react";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { spyActionsHost } from "@/testing/messageActionsHost";
import { openTestComposer } from "@/testing/messageOperations";
import { renderWithHosts } from "@/testing/render";
import { MessageActionsContext } from "../cell/contexts";
import { type MessageMenuHandle, NativeMessageMenu } from "./NativeMessageMenu";

test("the sheet hands on one choice, closes on Escape without one, and leaves a text field its focus", async () => {
  const { view, send } = await openTestComposer();
  const message = await view(send("A thought"));
  const menu = createRef<MessageMenuHandle>();
  const onAction = vi.fn();
  await renderWithHosts(
    <MessageActionsContext value={spyActionsHost()}>
      <input aria-label="Field" />
      <NativeMessageMenu ref={menu} onAction={onAction} />
    </MessageActionsContext>,
  );
  const sheet = page.getByRole("dialog", { name: "Message actions" });
  // The field has the focus before the sheet opens, which is what the last check relies on.
  await page.getByRole("textbox").click();

  // First round: Escape takes the sheet away without choosing.
  menu.current?.open(message);
  await expect.element(sheet).toBeVisible();
  await userEvent.keyboard("{Escape}");
  await expect.element(sheet).not.toBeInTheDocument();

  // The same message opens again, so closing must have reset the menu's state.
  menu.current?.open(message);
  await sheet.getByRole("button", { name: "Edit" }).click();
  await expect.element(sheet).not.toBeInTheDocument();
  // One call in total also proves that the Escape before it reported nothing.
  expect(onAction.mock.calls).toEqual([[message, "edit"]]);
  // The focus is in the field once the sheet has gone.
  await expect.element(page.getByRole("textbox")).toHaveFocus();
});
