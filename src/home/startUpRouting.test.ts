/*
 * Checks where a start of the app leads, given what is stored about the first launch and which
 * conversations exist, and then where a search hit leads. Each start runs the real routing over
 * stored values in memory, and records the navigation, the view to draw and whether the
 * conversation list was read.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { conversationHref } from "@/conversation/shared/conversationHref";
import { storedValues } from "@/platform/fakes/keyValue";
import type { SearchResult } from "@/repositories/client";
import {
  readIntroReplay,
  readOnboardingDone,
  writeFirstChatId,
  writeGuide,
  writeIntroReplay,
  writeIntroSheetPending,
  writeOnboardingDone,
} from "@/shell/firstLaunch/preferences";
import { conversationRow } from "@/testing/conversationRows";
import { searchHitHref } from "./searchHitHref";
import { routeStart } from "./startUpRouting";

// Vitest hoists this above the imports, so the preferences read and write the fake store that the
// tests clear.
vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

beforeEach(() => storedValues.clear());

/** Starts over so many conversations; null for a list that can't be read. */
async function start(count: number | null, current = true) {
  const went: unknown[] = [];
  const listConversations = vi.fn(async () => {
    if (count === null) throw new Error("unreadable");
    return Array.from({ length: count }, () => conversationRow("a"));
  });
  const router = {
    push: (href: unknown) => went.push(["push", href]),
    replace: (href: unknown) => went.push(["replace", href]),
  };
  const shown = await routeStart({ listConversations }, router, () => current);
  return { shown, went, done: readOnboardingDone(), reads: listConversations.mock.calls.length };
}

// Finding conversations marks the first launch as done. An unreadable list shows the home too but
// stores nothing, so a later start can still decide.
test.each([
  ["nothing", 0, { shown: "nothing", went: [["replace", "/intro"]], done: false }],
  ["conversations", 2, { shown: "home", went: [], done: true }],
  ["an unreadable list", null, { shown: "home", went: [], done: false }],
])("a first start that finds %s", async (_, count, outcome) => {
  expect(await start(count)).toMatchObject(outcome);
});

test("a first conversation takes the home's place until the first launch is over", async () => {
  // Any stored sign of progress settles the route without the database, hence no reads in either
  // start.
  writeFirstChatId("first");
  expect(await start(1)).toMatchObject({ went: [["replace", conversationHref("first")]], reads: 0 });
  writeOnboardingDone(true);
  expect(await start(1)).toMatchObject({ shown: "home", went: [], reads: 0 });
});

test("an unfinished guide comes before the sheet, and that before the first conversation", async () => {
  writeFirstChatId("first");
  writeIntroSheetPending(true);
  expect(await start(1)).toMatchObject({ shown: "sheet", went: [], done: false });
  // The sheet is still pending and the first chat still stored, so all three compete here and the
  // guide wins.
  writeGuide({ conversationId: "guided", step: "await-mark" });
  expect(await start(1)).toMatchObject({ shown: "nothing", went: [["replace", "/onboarding"]] });
});

test("a request to see the intro again wins, once, and not in a run that was overtaken", async () => {
  writeIntroReplay(true);
  // An overtaken run returns before it looks at the request, which therefore survives for the next
  // start. That one clears it and pushes the intro instead of replacing the home.
  expect((await start(0, false)).went).toEqual([]);
  expect((await start(0)).went).toEqual([["push", { pathname: "/intro", params: { replay: "1" } }]]);
  expect(readIntroReplay()).toBe(false);
});

test.each([
  [{ messageId: null }, {}],
  [{ messageId: "m" }, { focusMessage: "m" }],
  [
    { messageId: "m", collapsedIntoMessageId: "whole" },
    { focusMessage: "whole", provenanceOf: "whole", provenanceSource: "m" },
  ],
  [
    { messageId: "m", focusKind: "reply" },
    { focusMessage: "m", draft: "reply" },
  ],
])("a hit with %j opens with %j", (found, params) => {
  // The cast is enough because the href depends on no fields of a hit beyond those given in these
  // cases.
  const hit = { conversationId: "c", ...found } as SearchResult;
  expect(searchHitHref(hit)).toEqual({ pathname: "/conversation/[id]", params: { id: "c", ...params } });
});
