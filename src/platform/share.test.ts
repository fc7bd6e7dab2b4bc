/*
 * With `standalone` set, `saveFile` goes to the share sheet, and the name of its rejection decides
 * the outcome, with no download to fall back on.
 */
import { expect, it, vi } from "vitest";
import { saveFile } from "./share";

it.each([
  ["AbortError", "dismissed"],
  ["InvalidStateError", "dismissed"],
  ["NotAllowedError", "failed"],
])("without downloads, a sheet that answers %s counts as %s", async (name, outcome) => {
  const share = () => Promise.reject(new DOMException("", name));
  vi.stubGlobal("navigator", { standalone: true, canShare: () => true, share });
  expect(await saveFile(new File([], "copy.zip"))).toBe(outcome);
});
