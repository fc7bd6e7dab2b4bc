/*
 * Checks the direction of the stage's transitions on a real router, without drawing anything.
 */
import { expect, test } from "vitest";
import { createRouter } from "@/platform/routing/router";
import { createRouteModules } from "./routeModules";
import { createStage } from "./stage";

test("the home comes from beneath, also where a first conversation had taken its place", async () => {
  const screen = async () => ({ default: () => null });
  const table = { index: screen, intro: screen, "note/[id]": screen };
  const names = Object.keys(table);
  const modules = createRouteModules(table);
  // With the modules loaded, each `replace` is staged at once and its transition can be read on
  // the next line.
  await Promise.all(names.map(modules.load));
  const router = createRouter({ names });
  const stage = createStage(router, modules);
  stage.subscribe(() => {});
  const directions = ["/intro", "/note/a", "/"].map((path) => {
    router.replace(path);
    return stage.getSnapshot().transition?.direction;
  });
  // The home replaces the note, yet counts as closing.
  expect(directions).toEqual(["open", "open", "close"]);
});
