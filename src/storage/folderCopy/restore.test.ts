import { expect, test, vi } from "vitest";
import { currentAlert } from "@/platform/alert";
import { loadHome } from "@/platform/worker/owner";
import { openTestDatabase } from "@/testing/database";
import type { RunJob } from "./copyWorker";
import { restoreFromFolder } from "./restore";

vi.mock("@/platform/worker/owner", () => ({ loadHome: vi.fn() }));
vi.mock("@/platform/storage/keyValue", () => import("@/platform/fakes/keyValue"));

test.each([
  ["fails", "torn", ["bringIn held", "undo held", "free"]],
  ["succeeds", null, ["bringIn held", "removeReleased held", "loadHome held", "held"]],
])("nothing can be typed while a restore runs; when it %s", async (_, torn, expected) => {
  const { db } = await openTestDatabase();
  const snapshot = torn ?? JSON.stringify(await db.portable.exportSnapshot());
  const seen: string[] = [];
  const screen = () => (currentAlert.getSnapshot()?.holds ? "held" : "free");
  const note = (step: string) => void seen.push(`${step} ${screen()}`);
  vi.mocked(loadHome).mockImplementation(() => note("loadHome"));
  const run = (async (job: string) => {
    if (job === "openCopy") return { complete: true };
    note(job);
    return new Blob([snapshot]);
  }) as unknown as RunJob;

  await restoreFromFolder(db, run, new Blob(), async () => screen() === "free").catch(() => {});
  expect([...seen, screen()]).toEqual(expected);
});
