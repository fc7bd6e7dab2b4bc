/*
 * Checks that saveProblemOf gives advice fitting the cause when a save left photos out, and stays
 * silent when the folder is not to blame.
 */
import { expect, test, vi } from "vitest";
import { currentAppLanguage } from "@/strings/language";
import { folderState } from "./folderState";
import { saveProblemOf } from "./messages";
import { storageView } from "./storageView";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

test.each([
  ["the folder’s disk is full", "refused", true, "The disk seems to be full."],
  ["the folder refuses them", "refused", false, "could not be copied. Check that the folder"],
  ["they are damaged on this device", "partial", false, "none"],
] as const)(
  "photos that a save left out are a problem to be told of when %s: %s",
  (_, error, lackedRoom, problem) => {
    // Without a folder saveProblemOf returns null whatever the error, and the "partial" row would
    // prove nothing.
    folderState.setUri("folder:Orvelline");
    folderState.setLastError(error, "1: a", lackedRoom);
    expect(saveProblemOf(storageView.getSnapshot(), currentAppLanguage()) ?? "none").toContain(problem);
  },
);
