/*
 * Pins the order in which the first launch's conditions are decided. Each row changes a few fields
 * of a clean start; with `done`, `guide`, `sheet` and `chatId` set together, for instance, `done`
 * wins and leads home.
 */
import { expect, test } from "vitest";
import { type FirstLaunch, firstChatRoute } from "./firstChatRoute";

const CLEAN = { done: false, staging: false, guide: false, sheet: false, chatId: null, conversationCount: 0 };

test.each<[Partial<FirstLaunch>, string]>([
  [{}, "intro"],
  [{ done: true, guide: true, sheet: true, chatId: "a" }, "home"],
  [{ staging: true }, "home"],
  [{ guide: true, sheet: true }, "chat"],
  [{ sheet: true, chatId: "a" }, "sheet"],
  [{ chatId: "a", conversationCount: 2 }, "chat"],
  [{ conversationCount: 2 }, "home"],
])("%j leads to %s", (state, route) => {
  expect(firstChatRoute({ ...CLEAN, ...state })).toBe(route);
});
