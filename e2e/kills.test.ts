/*
 * Runs seeded rounds of kills against the instrumented build, one for commands and one for files;
 * the rounds do the checking and throw on a loss, while the tests here only demand a minimum of
 * work done.
 */
import { expect, it } from "vitest";
import { fileKillRounds } from "./kills/fileKillRounds.ts";
import { killRounds } from "./kills/killRounds.ts";
import { startApp } from "./support/app.ts";
import { FOLDERS_ALLOWED } from "./support/folders.ts";

it("loses nothing that was answered when the worker or the renderer is killed", async () => {
  const { device, server } = await startApp({ build: "instrumented" });
  // Among the first commands of this seed is a duplication.
  const { commands } = await killRounds(device, server.origin, { kills: 12, seed: 22 });
  // Twelve kills must come with at least twelve commands.
  expect(commands).toBeGreaterThanOrEqual(12);
});

it("keeps every sent file and a whole copy when it is killed during imports, deletions and saves", async () => {
  const { device, server } = await startApp({ build: "instrumented", ...FOLDERS_ALLOWED });
  const { notes } = await fileKillRounds(device, server.origin, { kills: 6, seed: 1 });
  expect(notes).toBeGreaterThanOrEqual(6);
});
