import { expect, it, vi } from "vitest";
import type { ImportCandidate } from "@/media/import/importOutcome";
import { attachmentTray } from "@/media/tray/attachmentTray";
import { answerAlert, currentAlert } from "@/platform/alert";
import type { Asset } from "@/repositories/client";
import { takeIntoTray } from "./trayIntake";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

/** Each letter is a file; the notebook refuses "!". */
const filesOf = (names: string) =>
  [...names].map((name) => ({ id: name, displayName: name, mimeType: "image/png" }) as ImportCandidate);
const assets = {
  registerAsset: async ({ displayName: id }: { displayName: string }) =>
    id === "!" ? Promise.reject(new Error("refused")) : ({ id } as Asset),
  getAsset: async () => null,
};
const FULL = /already has 10/;

it.each([
  ["keeps the order of the pick", "", "cab", 0, "cab", /^$/],
  ["goes on after a failure, and reports it", "", "a!b", 0, "ab", /Couldn’t save/],
  ["reports a file that finds no room", "012345678", "ab", 0, "012345678a", FULL],
  ["reports files that were never imported", "012345678", "a", 2, "012345678a", FULL],
  ["reports nothing for a file that is in the full tray already", "0123456789", "3", 0, "0123456789", /^$/],
])("%s", async (conversationId, before, picked, leftOut, after, message) => {
  await takeIntoTray({ assets, conversationId }, "media", filesOf(before));
  await takeIntoTray({ assets, conversationId }, "media", filesOf(picked), leftOut);
  const alert = currentAlert.getSnapshot();
  if (alert) answerAlert(alert);
  expect(attachmentTray.get(conversationId).map(({ id }) => id)).toEqual([...after]);
  expect(alert?.message ?? alert?.title ?? "").toMatch(message);
});
