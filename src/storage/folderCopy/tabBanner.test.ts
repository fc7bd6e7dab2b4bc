/*
 * Drives startTabWarnings against a faked key-value store, app state and navigator, and reads the
 * outcome from the list of current banners. `visit` sets the scene: it writes the times of the
 * last zip and the last warning into folderState, starts the warnings and gives way once, so the
 * list can be read straight after it. A return to the app is played by setting the fake app state
 * to "background" and then "active". folderState and the banners are shared by the tests, so
 * `visit` overwrites both times and afterEach closes what is still shown.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { closeBanners, currentBanners, showBanner } from "@/design/banner/banners";
import { fakeAppState } from "@/platform/fakes/appState";
import { giveWay } from "@/platform/timers";
import type { DatabaseClient } from "@/repositories/client";
import { folderState } from "./folderState";
import { writeZip } from "./save";
import { startTabWarnings } from "./tabBanner";

// Vitest lifts these mocks above the imports, so the modules imported at the top already get the
// fakes.
vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));
vi.mock("@/platform/appState", () => import("@/platform/fakes/appState"));
// With `spy` the real functions keep running until a test replaces one, as the last test does with
// writeZip.
vi.mock("./save", { spy: true });

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
const persisted = vi.fn(async () => false);

const phoneTab = { standalone: false, serviceWorker: {}, storage: { persisted } };

beforeEach(() => void vi.stubGlobal("navigator", phoneTab));
afterEach(() => {
  closeBanners();
  vi.unstubAllGlobals();
});

const topics = () => currentBanners.getSnapshot().map(({ banner }) => banner.topic);

/** Ages are in milliseconds before now. */
async function visit({
  firstNote = (30 * DAY) as number | null,
  zip = 30 * DAY,
  warning = 30 * DAY,
  kept = false,
}) {
  // Read once, so that all ages count from the same moment. A negative age lies ahead: -30 * DAY
  // becomes a time 30 days from now.
  const now = Date.now();
  folderState.setLastZip(now - zip);
  folderState.setLastWarned(now - warning);
  persisted.mockResolvedValue(kept);
  // A null passes through as "no note yet"; an age becomes a point in time.
  const getFirstActivityAt = async () => firstNote && now - firstNote;
  const stop = startTabWarnings({ activity: { getFirstActivityAt } } as unknown as DatabaseClient);
  // The check awaits the browser's answer and the first activity before it shows a banner, so
  // `topics` would be empty without this pause.
  await giveWay();
  return stop;
}

// Each row changes one thing in a visit that is otherwise due. The pause is 7 days, so an age of 6
// days silences the warning and the default of 30 doesn't; the first note has a pause of one hour,
// so half an hour is too soon.
test.each([
  ["notes and no copy for a week", {}, true],
  ["no note", { firstNote: null }, false],
  ["a first note of this very hour", { firstNote: HOUR / 2 }, false],
  ["a zip of this week", { zip: 6 * DAY }, false],
  ["a warning of this week", { warning: 6 * DAY }, false],
  ["a warning that a wrong clock has dated ahead", { warning: -30 * DAY }, true],
  ["a browser that has promised to keep them", { kept: true }, false],
])("whether a tab says that its notes may be erased: %s", async (_, state, warns) => {
  const stop = await visit(state);
  expect(topics()).toEqual(warns ? ["erasable-tab"] : []);
  stop();
});

test("a window inside another app names the address to go to, and offers no download that the app may ignore", async () => {
  // Android's WebView marks itself with `wv` in the user agent.
  vi.stubGlobal("navigator", {
    ...phoneTab,
    userAgent: "(Linux; Android 10; K; wv)",
  });
  const banners: unknown[] = [];
  // The usual port leaves a bare host to type, while 8443 needs the scheme and the port with it.
  // The path is dropped.
  for (const address of ["https://notes.example/", "https://notes.example:8443/conversation/1"]) {
    vi.stubGlobal("location", new URL(address));
    // Neither a browser that keeps the notes nor a zip of yesterday silences this warning: inside
    // another app the time of the last zip is left out of account.
    const stop = await visit({ kept: true, zip: DAY });
    banners.push(...currentBanners.getSnapshot().map(({ banner }) => [banner.text, banner.undo]));
    stop();
    closeBanners();
  }
  expect(banners).toEqual([
    [expect.stringContaining("Open notes.example in"), undefined],
    [expect.stringContaining("Open https://notes.example:8443 in"), undefined],
  ]);
});

test("the warning waits for a visit without another banner, and comes once", async () => {
  const { close } = showBanner({ topic: "trash", text: "Deleted", lifetimeMs: 5000 });
  const stop = await visit({});
  const shown = [topics()];
  close();
  // The first return warns and notes the time, so the second falls within the 7 days and adds an
  // empty list.
  for (let returns = 0; returns < 2; returns++) {
    fakeAppState.set("background");
    fakeAppState.set("active");
    await giveWay();
    shown.push(topics());
    closeBanners();
  }
  expect(shown).toEqual([["trash"], ["erasable-tab"], []]);
  stop();
});

test("a banner that stays all day lies under the warning, also one that comes later", async () => {
  // A lifetime of a day counts as day-long, and such a banner doesn't hold the warning back as the
  // one of 5 seconds does in the test above.
  const offer = () => showBanner({ topic: "offer", text: "New version", lifetimeMs: DAY });
  offer();
  const stop = await visit({});
  offer();
  expect(topics()).toEqual(["offer", "erasable-tab"]);
  stop();
});

test("the warning goes once the storage panel has made a copy", async () => {
  const stop = await visit({});
  // The banner watches folderState and closes once the zip time differs from the one it found when
  // it was shown.
  folderState.setLastZip(Date.now());
  expect(topics()).toEqual([]);
  stop();
});

test("a save in whose middle the page ended is offered again at the next visit", async () => {
  // A promise that never settles stands for the page that ended. The time of the warning is
  // cleared before the save and set again only after it, so it stays null and the next visit is
  // due.
  vi.mocked(writeZip).mockReturnValue(new Promise(() => {}));
  const stop = await visit({});
  currentBanners.getSnapshot()[0]?.banner.undo?.onPress();
  closeBanners();
  fakeAppState.set("background");
  fakeAppState.set("active");
  await giveWay();
  expect(topics()).toEqual(["erasable-tab"]);
  stop();
});
