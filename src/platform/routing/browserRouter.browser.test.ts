/*
 * Runs the router against the browser's real history and compares the stack in memory with the one
 * in the current history entry. A test opens its router through `start` and changes the stack by
 * the router, a back handler or a travel; `expectStack` then polls until both agree, because the
 * history catches up later. `app` is shared, so that `reload` and `afterEach` stop the router that
 * is running.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { holdLongTimers } from "@/testing/longTimers";
import { cancelAlert, currentAlert, showAlert } from "../alert";
import { addBackHandler } from "./back";
import { openBrowserRouter } from "./browserRouter";
import { currentSlot } from "./historyTrack";

const config = { names: ["index", "note/[id]"], oneTimeParams: ["token"] };
const runnerAddress = location.href;
let app: ReturnType<typeof openBrowserRouter>;

function start(address: string) {
  // With a state of null, `currentSlot` finds nothing and the router starts from the address, not
  // from an earlier test's stack.
  history.pushState(null, "", address);
  app = openBrowserRouter(config);
  return app.router;
}

/** What a reload does: the memory is gone, the history stays. */
function reload() {
  app.stop();
  app = openBrowserRouter(config);
  return app.router;
}

/** A sheet that closes on Back. */
function openSheet() {
  const onBack = vi.fn(() => {
    close();
    return true;
  });
  const close = addBackHandler(onBack);
  return { close, onBack };
}

/** Waits until the memory and the history both show this stack; "+" is the guard. */
async function expectStack(stack: string) {
  const shown = () => {
    const slot = currentSlot();
    const paths = (entries: readonly { pathname: string }[] = []) => entries.map((e) => e.pathname).join(" ");
    return [paths(app.router.state.getSnapshot().entries), paths(slot?.entries) + (slot?.guard ? " +" : "")];
  };
  await expect.poll(shown).toEqual([stack.replace(" +", ""), stack]);
}

const { dataset } = document.documentElement;
let heldTasks: (() => void)[];
beforeEach(() => {
  heldTasks = [];
  // On a busy machine a travel may take longer than the router waits for one.
  holdLongTimers((_, task) => heldTasks.push(task));
  // A pointer leads unless a test deletes this; where keys lead, Chromium's travels may wait for
  // the focus to rest.
  dataset.pointer = "touch";
});
afterEach(() => {
  delete dataset.pointer;
  app.stop();
  history.replaceState(null, "", runnerAddress);
});

test("a deep start has the home beneath; back and forward move between them", async () => {
  start("/note/a?x=1");
  await expectStack("/ /note/a");
  history.back();
  await expectStack("/");
  history.forward();
  await expectStack("/ /note/a");
  expect(location.pathname + location.search).toBe("/note/a?x=1");
});

test("an unknown address becomes the home", async () => {
  start("/nowhere");
  await expectStack("/");
  expect(location.pathname).toBe("/");
});

test("back closes the sheets, newest first, then the screen", async () => {
  start("/note/a");
  const [lower, upper] = [openSheet(), openSheet()];
  await expectStack("/ /note/a +");
  // Both sheets share one guard. Back takes it and closes the upper sheet; the lower handler still
  // stands, so the history goes forward onto the guard again.
  history.back();
  await expect.poll(() => upper.onBack).toHaveBeenCalled();
  await expectStack("/ /note/a +");
  expect(lower.onBack).not.toHaveBeenCalled();
  history.back();
  await expectStack("/ /note/a");
  history.back();
  await expectStack("/");
});

test("a press that every handler passes on closes the screen, by button and by Escape", async () => {
  const router = start("/note/a");
  router.push("/note/b");
  const remove = addBackHandler(() => false);
  await expectStack("/ /note/a /note/b +");
  // Back goes from the guard at index 3 to `/note/b` at 2. That screen closes, and its entry is
  // rewritten as the guard over `/note/a`.
  history.back();
  await expectStack("/ /note/a +");
  document.body.tabIndex = -1;
  document.body.focus();
  await userEvent.keyboard("{Escape}");
  await expectStack("/ +");
  remove();
  await expectStack("/");
});

test.each([
  ["a pointer leads", false],
  ["keys lead", true],
])(
  "where %s, a sheet that opens without a press takes over the entry of a closed screen ahead",
  async (_, keysLead) => {
    if (keysLead) delete dataset.pointer;
    const activation = vi.spyOn(navigator, "userActivation", "get");
    activation.mockReturnValue({ hasBeenActive: true, isActive: false });
    onTestFinished(() => activation.mockRestore());
    start("/").push("/note/a");
    await expectStack("/ /note/a");
    history.back();
    await expectStack("/");
    // Index 1 still holds `/note/a`, and nothing was pressed since the travel, so the router goes
    // there and replaces the entry with the guard.
    const push = vi.spyOn(history, "pushState");
    onTestFinished(() => push.mockRestore());
    openSheet();
    await expectStack("/ +");
    expect(push).not.toHaveBeenCalled();
    history.back();
    await expectStack("/");
  },
);

test.each([
  ["in the same task", false],
  ["while the guard is being taken away", true],
])("a screen pushed %s as a sheet closes leaves no dead entry", async (_, later) => {
  const router = start("/");
  const sheet = openSheet();
  await expectStack("/ +");
  sheet.close();
  // By now the queued `follow` has begun its travel to index 0. The new screen waits for the
  // arrival, then takes over the old guard's entry at 1.
  if (later) await Promise.resolve();
  router.push("/note/a");
  await expectStack("/ /note/a");
  history.back();
  await expectStack("/");
});

test("closing several screens and opening another in one task", async () => {
  const router = start("/note/a");
  router.push("/note/b");
  await expectStack("/ /note/a /note/b");
  router.close(2);
  router.push("/note/c");
  await expectStack("/ /note/c");
  // Without this wait, the next check would pass before the travel had begun. The entry ahead
  // holds `/note/a` at index 1, where the memory has `/note/c`, so nothing reopens and the history
  // goes back.
  const travelled = new Promise((resolve) => addEventListener("popstate", resolve, { once: true }));
  history.forward();
  await travelled;
  await expectStack("/ /note/c");
});

test("a reload keeps the stack and its hidden parameters, and drops a standing guard", async () => {
  start("/").push("/note/a?token=7&x=1");
  const sheet = openSheet();
  await expectStack("/ /note/a +");
  expect(location.search).toBe("?x=1");
  // Stopped first, the old router can't travel off the guard as the sheet closes, so the new one
  // starts on it.
  app.stop();
  sheet.close();
  expect(reload().state.getSnapshot().top.params).toEqual({ id: "a", token: "7", x: "1" });
  await expectStack("/ /note/a");
  history.back();
  await expectStack("/");
});

test("a jump over several entries closes the sheet and the screens", async () => {
  start("/note/a").push("/note/b");
  openSheet();
  await expectStack("/ /note/a /note/b +");
  history.go(-3);
  await expectStack("/");
});

test("but not past the question that it raises beneath the sheet, nor past one that stands", async () => {
  start("/note/a");
  onTestFinished(
    addBackHandler(() => {
      const asked = currentAlert.getSnapshot();
      if (asked) cancelAlert(asked);
      else showAlert("Discard?");
      return true;
    }),
  );
  openSheet();
  // The first jump closes the sheet and raises the question, which stops it. The second finds the
  // question standing, so it counts as a single press: the handler cancels the question and the
  // screen stays.
  for (const asks of [true, false]) {
    await expectStack("/ /note/a +");
    history.go(-2);
    await expect.poll(() => currentAlert.getSnapshot() !== null).toBe(asks);
  }
  await expectStack("/ /note/a +");
});

test.each([
  ["a pointer leads", false],
  ["keys lead", true],
])(
  "where %s, the history goes forward as a reload begins, but back only where the page stays",
  async (_, keysLead) => {
    if (keysLead) delete dataset.pointer;
    start("/note/a");
    // Leaves a guard entry ahead at index 2, so that the next sheet needs a travel forward and no
    // push.
    const earlier = openSheet();
    await expectStack("/ /note/a +");
    earlier.close();
    await expectStack("/ /note/a");
    window.dispatchEvent(new Event("beforeunload"));
    const sheet = openSheet();
    await expectStack("/ /note/a +");
    const travel = vi.spyOn(history, "go");
    onTestFinished(() => travel.mockRestore());
    // The arrival at the guard ended the first wait for the page to go, so a new one begins here.
    window.dispatchEvent(new Event("beforeunload"));
    sheet.close();
    await new Promise((resolve) => setTimeout(resolve, 300));
    expect(travel).not.toHaveBeenCalled();
    // The newest held task is the end of that wait; it lets the history go back from the guard.
    heldTasks.at(-1)?.();
    await expectStack("/ /note/a");
  },
);

test("while keys lead, the history doesn't go back as the focus moves; Back needn't wait", async () => {
  delete dataset.pointer;
  start("/note/a");
  const travel = vi.spyOn(history, "go");
  onTestFinished(() => travel.mockRestore());
  document.body.tabIndex = -1;
  document.body.focus();
  const openAndClose = async () => {
    await userEvent.keyboard("x");
    const sheet = openSheet();
    await Promise.resolve();
    expect(currentSlot()?.guard).toBe(true);
    sheet.close();
    await Promise.resolve();
  };

  // `earlier` counts the travels of the rounds before: a closed sheet adds its own only once the
  // focus rests, by the time `expectStack` passes.
  for (const earlier of [0, 1]) {
    await openAndClose();
    expect(travel).toHaveBeenCalledTimes(earlier);
    await expectStack("/ /note/a");
  }
  expect(travel).toHaveBeenCalledTimes(2);

  // The next press of Back may come at once, and must find the guard of the sheet that is left.
  await userEvent.keyboard("x");
  const lower = openSheet();
  openSheet();
  await expectStack("/ /note/a +");
  const wentBack = new Promise((resolve) => addEventListener("popstate", resolve, { once: true }));
  history.back();
  await wentBack;
  await Promise.resolve();
  // From index 1 to the guard at 2, at once, because what lies there is already what is wanted.
  expect(travel).toHaveBeenLastCalledWith(1);
  await expectStack("/ /note/a +");
  lower.close();
  await expectStack("/ /note/a");
});
