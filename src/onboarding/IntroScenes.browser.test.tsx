/*
 * Drives the intro in a browser against a test database, a router that starts at `/intro` and the
 * preferences in local storage. `show` puts these together and hands back two spies and the
 * current path; the tests then press keys or buttons and check the route, the preferences and the
 * calls. The last test runs the timer hook on its own, without the screen.
 */
import { afterEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { renderHook } from "vitest-browser-react";
import { openComposerDraftStore } from "@/drafts/openDraftStore";
import { createRouter } from "@/platform/routing/router";
import { NotebookContext } from "@/shell/DatabaseProvider";
import {
  readFirstChatId,
  readOnboardingDone,
  readStorageMode,
  writeStorageMode,
} from "@/shell/firstLaunch/preferences";
import { createNavigation, NavigationContext } from "@/shell/navigation/navigation";
import { openRemoteDatabase } from "@/testing/remoteDatabase";
import { renderThemed } from "@/testing/render";
import { IntroScenes } from "./IntroScenes";
import { useMoments } from "./useMoments";

// Faked timers and stored preferences outlive a test, and a leftover mode or done flag would
// change the path the next one takes.
afterEach(() => {
  vi.useRealTimers();
  localStorage.clear();
});

async function show({ failing = false, written = false } = {}) {
  const { db } = await openRemoteDatabase();
  // Written through the client itself, before the spy exists, so it isn't counted among the calls
  // that the intro makes.
  if (written) await db.conversations.createConversation({ title: "Garden" });
  const createConversation = vi.fn(db.conversations.createConversation);
  if (failing) createConversation.mockRejectedValue(new Error("disk"));
  const screen = async () => ({ default: () => null });
  const loadConversation = vi.fn(screen);
  const navigation = createNavigation(
    { index: screen, intro: screen, "conversation/[id]": loadConversation },
    (config) => createRouter(config, "/intro"),
  );
  // The spy sits in a copy of the client, and the drafts keep using the one without it.
  const notebook = {
    db: { ...db, conversations: { ...db.conversations, createConversation } },
    composerDrafts: await openComposerDraftStore(db, { onError() {} }),
  };
  await renderThemed(
    <NotebookContext value={notebook}>
      <NavigationContext value={navigation}>
        <IntroScenes />
      </NavigationContext>
    </NotebookContext>,
  );
  return {
    createConversation,
    loadConversation,
    path: () => navigation.router.state.getSnapshot().top.pathname,
  };
}

test("by keyboard alone the six scenes lead into a first conversation, whose code is loaded ahead", async () => {
  writeStorageMode("local");
  const intro = await show();
  // No key has been pressed yet, so this one load can only come from the preload on mount.
  await expect.poll(() => intro.loadConversation.mock.calls.length).toBe(1);
  (page.getByTestId("intro-next").element() as HTMLElement).focus();
  // Four presses lead from the first scene to the folder scene. Shift+Tab then steps back from the
  // main button to the one before it.
  await userEvent.keyboard("{Enter}{Enter}{Enter}{Enter}{Shift>}{Tab}{/Shift}");
  await expect.element(page.getByTestId("intro-later")).toHaveFocus();
  await userEvent.keyboard("{Enter}");
  await expect.element(page.getByRole("progressbar")).toHaveAttribute("aria-valuenow", "6");
  // Putting the folder off has replaced the "local" set at the start, while the intro doesn't
  // count as done until its last button is pressed.
  expect([readStorageMode(), readOnboardingDone()]).toEqual(["undecided", false]);
  await userEvent.keyboard("{Enter}");
  await expect.poll(() => intro.path() === `/conversation/${readFirstChatId()}`).toBe(true);
  expect(readOnboardingDone()).toBe(true);
});

test.each([false, true])(
  "an earlier folder is asked for only while its notes can come back (written: %j)",
  async (written) => {
    await show({ written });
    // Four presses again, from the first scene to the fifth, which is the one about the folder.
    for (const _scene of [1, 2, 3, 4]) await page.getByTestId("intro-next").click();
    await expect.element(page.getByText("We create an Orvelline folder")).toBeVisible();
    await expect.poll(() => page.getByText("Have one already?").elements().length).toBe(written ? 0 : 1);
  },
);

test("Skip makes one conversation however often it is pressed, and leaves a chosen folder alone", async () => {
  writeStorageMode("local");
  const intro = await show();
  // Both presses land on the same button, but `finish` lets only the first through.
  await page.getByTestId("intro-skip").dblClick();
  await expect.poll(intro.path).toMatch(/^\/conversation\//);
  expect([intro.createConversation.mock.calls.length, readStorageMode()]).toEqual([1, "local"]);
});

test.each([
  { failing: true, tried: 1 },
  { written: true, tried: 0 },
])(
  "it ends on the home when no conversation can be made, or when something is written: %j",
  async (state) => {
    const intro = await show(state);
    await page.getByTestId("intro-skip").click();
    await expect.poll(intro.path).toBe("/");
    // A notebook with something in it is turned away before the creation, hence 0 tries. A failing
    // creation is tried once and not repeated.
    expect(intro.createConversation).toHaveBeenCalledTimes(state.tried);
    expect([readOnboardingDone(), readFirstChatId()]).toEqual([true, null]);
  },
);

test.each([
  { reduceMotion: false, moments: [0, 1, 1, 2, 2] },
  { reduceMotion: true, moments: [2, 2, 2, 2, 2] },
])(
  "three moments step at 2,500 and 5,000 ms (reduced motion: $reduceMotion)",
  async ({ reduceMotion, moments }) => {
    // Only the timeouts are faked; everything else keeps its real clock.
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
    const { result, act } = await renderHook(() => useMoments(3, reduceMotion));
    const seen = [];
    // The waits add up to 2,499, 2,500, 4,999, 5,000 and 15,000 ms: just before each step, right
    // on it, and long after the last to show that it holds.
    for (const ms of [2499, 1, 2499, 1, 10_000]) {
      await act(() => void vi.advanceTimersByTime(ms));
      seen.push(result.current);
    }
    expect(seen).toEqual(moments);
  },
);
