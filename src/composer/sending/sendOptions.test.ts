/*
 * Checks that tray order survives, blank or missing captions drop out, others are trimmed, and an
 * empty tray yields undefined.
 */
import { expect, it } from "vitest";
import { sendOptionsOf } from "./sendOptions";

it("carries the tray in order, with the captions that say something", () => {
  const tray = [{ id: "b", caption: " Sea " }, { id: "a", caption: "  " }, { id: "c" }];
  expect(sendOptionsOf(tray)).toEqual({ assetIds: ["b", "a", "c"], assetCaptions: { b: "Sea" } });
  expect(sendOptionsOf([])).toBeUndefined();
});
