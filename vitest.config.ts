import { availableParallelism } from "node:os";
import { playwright } from "@vitest/browser-playwright";
import { defineConfig } from "vitest/config";
import { appConfig } from "./tools/appConfig.ts";
import { launchOptions, PHONE } from "./tools/chromium.ts";

// The time limits only end a test that hangs; they are wide enough for a machine under full load.
export default defineConfig({
  test: {
    // Read only here, not in a project. On a busy machine the first page takes longer than the usual minute.
    browser: { connectTimeout: 300_000 },
    projects: [
      {
        ...appConfig(true),
        test: {
          name: "node",
          include: ["{src,server,tools}/**/*.test.{ts,tsx}"],
          exclude: ["**/*.browser.test.*"],
          testTimeout: 120_000,
          hookTimeout: 120_000,
          expect: { poll: { timeout: 30_000 } },
        },
      },
      {
        ...appConfig(true),
        test: {
          name: "browser",
          include: ["src/**/*.browser.test.{ts,tsx}"],
          testTimeout: 300_000,
          hookTimeout: 120_000,
          expect: { poll: { timeout: 90_000 } },
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            viewport: PHONE,
            provider: playwright({
              launchOptions: launchOptions(),
              // As large as what is tested: a press on a screen that still slides in would land beside it, and be lost.
              contextOptions: { viewport: PHONE },
              // Ends before the test does, and so names the element that it waits for.
              actionTimeout: 60_000,
            }),
            instances: [{ browser: "chromium" }],
          },
        },
      },
      {
        resolve: appConfig(true).resolve,
        test: {
          name: "e2e",
          include: ["e2e/**/*.test.ts"],
          globalSetup: "e2e/support/buildOnce.ts",
          testTimeout: 300_000,
          hookTimeout: 120_000,
          expect: { poll: { timeout: 90_000 } },
          // Each file drives whole browsers; after the other projects, and only a few at a time.
          sequence: { groupOrder: 1 },
          maxWorkers: Math.min(4, availableParallelism()),
        },
      },
    ],
  },
});
