/*
 * Checks that copying falls back to the browser's old copy command when the clipboard refuses, and
 * that the fallback leaves no listener behind.
 */
import { expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { copyText } from "./clipboard";

it("copies also where the browser refuses its clipboard, and leaves the next Ctrl+C to the browser", async () => {
  vi.spyOn(navigator.clipboard, "writeText").mockRejectedValue(new DOMException("", "NotAllowedError"));
  await userEvent.click(document.body);
  expect(await copyText("A message")).toBe(true);

  // A `copy` listener still on the window would fill this event and prevent its default.
  const next = new ClipboardEvent("copy", { clipboardData: new DataTransfer(), cancelable: true });
  window.dispatchEvent(next);
  expect([next.defaultPrevented, next.clipboardData?.getData("text/plain")]).toEqual([false, ""]);
});
