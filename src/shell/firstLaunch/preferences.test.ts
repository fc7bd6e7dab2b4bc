/*
 * Checks how the first launch's preferences are read, cleared and announced, on an in-memory store
 * whose raw strings a test can set and inspect. Stored text counts as untrusted input: what
 * doesn't have the expected form reads as absent, and a store that throws is no error for the
 * caller.
 */
import { afterEach, expect, test, vi } from "vitest";
import { Storage, storedValues } from "@/platform/fakes/keyValue";
import * as preferences from "./preferences";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

afterEach(() => {
  storedValues.clear();
  vi.restoreAllMocks();
});

// The match is exact: "true" isn't "1", and "Local" isn't "local". JSON that parses is still
// checked by type, so a numeric step voids the whole guide, a surplus field is dropped, and a list
// keeps just its strings.
test.each([
  ["onboarding.done", "1", preferences.readOnboardingDone, true],
  ["onboarding.done", "true", preferences.readOnboardingDone, false],
  ["onboarding.sheet", "1", preferences.readIntroSheetPending, true],
  ["onboarding.chat", "", preferences.readFirstChatId, null],
  ["storage.mode", "cloud", preferences.readStorageMode, "cloud"],
  ["storage.mode", "Local", preferences.readStorageMode, "undecided"],
  ["guide", "null", preferences.readGuide, null],
  ["guide", '{"conversationId":"a","step":1}', preferences.readGuide, null],
  [
    "guide",
    '{"conversationId":"a","step":"b","c":1}',
    preferences.readGuide,
    { conversationId: "a", step: "b" },
  ],
  ["guide.said", '[1,"a",null]', preferences.readGuideSaid, ["a"]],
  ["guide.said", "[", preferences.readGuideSaid, []],
])("%s holding %s", (key, stored, read, expected) => {
  storedValues.set(`orvelline.${key}`, stored);
  expect(read()).toEqual(expected);
});

test("clearing removes a key, but an unfinished onboarding stays stored", () => {
  preferences.writeFirstChatId("a");
  // An empty id clears the key just as null does, whereas `false` for the onboarding is written as
  // "0".
  preferences.writeFirstChatId("");
  preferences.writeGuide({ conversationId: "a", step: "start" });
  preferences.writeGuide(null);
  preferences.writeOnboardingDone(false);
  expect([...storedValues]).toEqual([["orvelline.onboarding.done", "0"]]);
});

test("a failing store troubles no caller", () => {
  for (const operation of ["getItemSync", "setItemSync"] as const) {
    vi.spyOn(Storage, operation).mockImplementation(() => {
      throw new Error("blocked");
    });
  }
  // The write is swallowed, and the read that follows falls back to null, which isn't "1" and so
  // gives false.
  preferences.writeOnboardingDone(true);
  expect(preferences.readOnboardingDone()).toBe(false);
});

test("a request for a replay is stored before the listeners run", () => {
  const calls: boolean[] = [];
  // The listener reads the stored flag itself, so `true` proves that the write came first. The
  // request after `stop` must add no second entry.
  const stop = preferences.subscribeIntroReplay(() => calls.push(preferences.readIntroReplay()));
  preferences.requestIntroReplay();
  stop();
  preferences.requestIntroReplay();
  expect(calls).toEqual([true]);
});
