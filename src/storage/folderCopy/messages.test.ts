import { expect, test, vi } from "vitest";
import { currentAppLanguage } from "@/strings/language";
import { folderState } from "./folderState";
import { saveProblemOf } from "./messages";
import { storageView } from "./storageView";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

test.each([
  ["the folder’s disk is full", true, "The disk seems to be full."],
  ["they are damaged on this device", false, "none"],
])("photos that a save left out are a problem to be told of when %s: %s", (_, lackedRoom, problem) => {
  folderState.setUri("folder:Orvelline");
  folderState.setLastError("partial", "1: a", lackedRoom);
  expect(saveProblemOf(storageView.getSnapshot(), currentAppLanguage()) ?? "none").toContain(problem);
});
