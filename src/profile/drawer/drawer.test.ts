/*
 * Drives a drawer through openings, closings and Create, with timers that the tests move forward
 * themselves. That lets them look at both sides of a limit, such as 419 and 420 ms, or 449 and 450
 * ms. Each drawer gets one fixed route, and "/" is the one that counts as home.
 */
import { expect, test, vi } from "vitest";
import { createHeldTimers } from "@/testing/heldTimers";
import { createDrawer } from "./drawer";

vi.mock("@/platform/keyboard/keyboard", () => import("@/platform/fakes/keyboard"));

function drawerAt(route: string) {
  const { timers, wait } = createHeldTimers();
  const drawer = createDrawer(() => route === "/", timers);
  return { drawer, wait, state: drawer.state.getSnapshot };
}

test("away from the home nothing opens it", () => {
  const { drawer, state } = drawerAt("/search");
  drawer.show();
  drawer.followCommit(true);
  expect(state()).toMatchObject({ open: false, used: false });
});

test("it opens on its first page and takes touches after 420 ms, unless it has closed before", async () => {
  const { drawer, state, wait } = drawerAt("/");
  drawer.show();
  drawer.select("storage");
  await wait(400);
  drawer.close();
  expect(state().section).toBe("storage");
  // The first opening's timer had 20 ms left when the drawer closed. If closing didn't cancel it,
  // the content would take touches 20 ms into this second opening.
  drawer.followCommit(true);
  await wait(419);
  expect(state()).toMatchObject({ open: true, section: null, interactive: false, warmStorage: false });
  await wait(1);
  expect(state()).toMatchObject({ interactive: true, warmStorage: true });
});

test("Create runs the newest action at once and closes later, but never a later opening", async () => {
  const { drawer, state, wait } = drawerAt("/");
  drawer.show();
  drawer.create();
  await wait(450);
  expect(state().open).toBe(true);

  const action = vi.fn();
  const removeEarlier = drawer.registerCreate(() => {});
  drawer.registerCreate(action);
  removeEarlier();
  drawer.create();
  await wait(449);
  expect([action.mock.calls.length, state().open]).toEqual([1, true]);
  await wait(1);
  expect(state().open).toBe(false);

  // The close that Create planned in this opening would fall due within the wait below. The second
  // `show` has to cancel it.
  drawer.show();
  drawer.create();
  drawer.close();
  drawer.show();
  await wait(450);
  expect(state().open).toBe(true);
});
