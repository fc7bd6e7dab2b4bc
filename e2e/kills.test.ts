import { expect, it } from "vitest";
import { killRounds } from "./kills/killRounds.ts";
import { startApp } from "./support/app.ts";

it("loses nothing that was answered when the worker or the renderer is killed", async () => {
  const { device, server } = await startApp({ build: "instrumented" });
  const { commands } = await killRounds(device, server.origin, { kills: 12, seed: 1 });
  expect(commands).toBeGreaterThanOrEqual(12);
});
