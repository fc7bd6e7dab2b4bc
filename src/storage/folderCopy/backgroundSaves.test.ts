import { expect, onTestFinished, test, vi } from "vitest";
import { currentBanners } from "@/design/banner/banners";
import { writeStorageMode } from "@/shell/firstLaunch/preferences";
import { openTestDatabase } from "@/testing/database";
import { startBackgroundSaves } from "./backgroundSaves";
import { forgetFolder } from "./folderAccess";
import { folderState } from "./folderState";

vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));
vi.mock("@/platform/appState", () => import("@/platform/fakes/appState"));
vi.mock("@/platform/storage/indexedStore", () => ({ indexedStore: () => async () => null }));

test("a banner says that the folder can't be reached, and goes as soon as that is over", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const { db } = await openTestDatabase();
  writeStorageMode("local");
  folderState.setUri("folder:Orvelline");
  folderState.setBookmark("gone");
  onTestFinished(startBackgroundSaves(db));
  const texts = () => currentBanners.getSnapshot().map(({ banner }) => banner.text);
  await vi.waitFor(() => {
    vi.advanceTimersByTime(5000);
    expect(texts()).toEqual([expect.stringContaining("The folder isn’t available.")]);
  }, 30_000);
  forgetFolder();
  expect(texts()).toEqual([]);
});
