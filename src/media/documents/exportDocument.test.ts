/*
 * Exports one docx asset three times against faked modules and a faked share: before sharing is
 * set, then with a share that is dismissed, then with a clipped text whose file can't be read. The
 * runs share the fakes and the current alert, so their order matters.
 */
import { expect, test, vi } from "vitest";
import { answerAlert, currentAlert } from "@/platform/alert";
import { fakeModules } from "@/platform/fakes/modules";
import { fakeShare } from "@/platform/fakes/share";
import type { Asset } from "@/repositories/client";
import { en } from "@/strings/tables/en";
import { exportDocument } from "./exportDocument";

vi.mock("@/platform/share", () => import("@/platform/fakes/share"));
vi.mock("@/platform/modules", () => import("@/platform/fakes/modules"));

const asset = { displayName: "Plan 2.0.docx", storageKey: "gone" } as Asset;
const text = { text: "Go", marks: [{ type: "heading", start: 0, end: 2 }], clipped: false } as const;

test("a document leaves as a Markdown file, and a failure is said", async () => {
  async function run(shown: Parameters<typeof exportDocument>[2] = text) {
    await exportDocument(asset, "docx", shown);
    // Answering the alert clears it, so the failure of one run isn't taken for that of the next.
    const alert = currentAlert.getSnapshot();
    if (alert) answerAlert(alert);
    return alert?.title;
  }
  expect(await run()).toBe(en.documentExportFailed);

  fakeModules.set("sharing", { shareFile() {} });
  // Dismissing the share is the user's choice and no failure, so this run leaves no alert.
  fakeShare.outcome = "dismissed";
  expect(await run()).toBeUndefined();
  const file = fakeShare.handed[0] as File;
  expect([file.name, file.type, await file.text()]).toEqual(["Plan 2.0.md", "text/markdown", "# Go"]);

  // Its file has gone, so all that is left is the beginning.
  expect(await run({ ...text, clipped: true })).toBe(en.documentExportFailed);
  // Still the one file of the second run: for a clipped text the export reads the asset again,
  // gets null and returns before it makes a `File`.
  expect(fakeShare.handed).toHaveLength(1);
});
